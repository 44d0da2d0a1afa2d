#pragma once

// Sets a flag for its lifetime.
class CAutoFlag {
public:
    explicit CAutoFlag(bool& flag) : flag_(flag) { flag_ = true; }
    ~CAutoFlag() { flag_ = false; }
    CAutoFlag(const CAutoFlag&) = delete;
    CAutoFlag& operator=(const CAutoFlag&) = delete;

private:
    bool& flag_;
};
