#include "engine/core/spent.h"

namespace engine {

void Spent::Begin(std::string_view who, std::string_view what) {
    who_ = who;
    what_ = what;
    whole_ = now_ ? now_ : this;
    now_ = this;
    begun_ = Clock::now();
}
void Spent::End() {
    const double took = std::chrono::duration<double, std::milli>(Clock::now() - begun_).count();
    now_ = whole_ == this ? nullptr : whole_;
    if (now_) now_->within_ += took;
    if (parts) parts->push_back({who_, what_, took - within_});
}

}  // namespace engine
