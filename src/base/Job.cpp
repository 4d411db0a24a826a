#include "base/Job.h"

namespace base {

JobList::~JobList() {
    while (Job* job = Take()) {
        job->Drop();
    }
}

void JobList::Add(Job* job) {
    job->_next = nullptr;
    (_last ? _last->_next : _first) = job;
    _last = job;
}

Job* JobList::Take() {
    Job* const job = _first;
    if (job) {
        _first = job->_next;
        if (!_first) {
            _last = nullptr;
        }
    }
    return job;
}

bool JobList::Remove(const Job* job) {
    Job* previous = nullptr;
    for (Job* each = _first; each; previous = each, each = each->_next) {
        if (each == job) {
            (previous ? previous->_next : _first) = each->_next;
            if (_last == each) {
                _last = previous;
            }
            return true;
        }
    }
    return false;
}

}  // namespace base
