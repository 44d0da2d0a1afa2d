#pragma once

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
#define DOCUMENTS_NOTE_VISITS
#include <atomic>
#include <cstdio>
#include <cstdlib>
#endif

namespace xml {

// A document belongs to one thread at a time, even for reading. In the sanitizer builds each call that walks
// or changes a document is a visit to it, and the process ends when two threads visit one at once: so the
// mistake shows in the first test that makes it. In other builds this is nothing.
#ifdef DOCUMENTS_NOTE_VISITS

class VisitedDocument {
    friend class Visit;
    // Relaxed, so that the thread sanitizer does not take a visit for a lock.
    std::atomic<const void*> visitor_ = nullptr;
};

class Visit {
public:
    explicit Visit(VisitedDocument& document) : document_(document) {
        const void* before = nullptr;
        isFirst_ = document.visitor_.compare_exchange_strong(before, &thread, std::memory_order_relaxed);
        if (isFirst_ || before == &thread) return;
        std::fputs("Two threads use one XML document at once.\n", stderr);
        std::abort();
    }
    ~Visit() {
        if (isFirst_) document_.visitor_.store(nullptr, std::memory_order_relaxed);
    }
    Visit(const Visit&) = delete;
    Visit& operator=(const Visit&) = delete;

private:
    static inline thread_local char thread = 0;  // its address is the thread's

    VisitedDocument& document_;
    bool isFirst_;
};

#else

class VisitedDocument {};

class Visit {
public:
    explicit Visit(VisitedDocument&) {}
    ~Visit() {}
};

#endif

}  // namespace xml
