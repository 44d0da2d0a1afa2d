#pragma once

#include <memory>

#include "dtm/communication/CommunicationEvents.h"
#include "dtm/runtime/Handles.h"
#include "interfaces/FdtCommunication.h"

class CAnswerDelivery;

// The thread on which the answers of the parent channel arrive, whatever the DTM's other threads are waiting
// for. The parent holds an object of this thread, which leads each answer to the sink.
class CCommunicationThread {
public:
    explicit CCommunicationThread(_IFdtCommunicationEvents2& sink) : sink_(sink) {}
    // Afterwards nothing reaches the sink any more; serves calls while a last answer is being delivered. The
    // thread goes on until the parent has let go of its object, for ten seconds at most.
    ~CCommunicationThread();
    CCommunicationThread(const CCommunicationThread&) = delete;
    CCommunicationThread& operator=(const CCommunicationThread&) = delete;

    // Does nothing when the thread runs already. Throws ThreadNotCreated when it cannot do its work or is not
    // ready in time.
    void Start();
    // The object for the parent, valid on the calling thread; empty before Start.
    IFdtCommunicationEventsPtr GetEventsSink() const;

private:
    _IFdtCommunicationEvents2& sink_;
    ThreadHandle thread_;
    std::shared_ptr<CAnswerDelivery> delivery_;  // of this thread; null when there is none
};
