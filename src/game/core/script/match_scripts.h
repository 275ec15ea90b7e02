#pragma once

namespace Vornholt::Game::Core {

/// All that the scripts of one match remember and wait for. Objects, skills, tasks and variables hold each other in
/// circles; here they are cut.
class MatchScripts {
public:
    class Member {
    public:
        Member() = default;
        Member(const Member&) = delete;
        Member& operator=(const Member&) = delete;

    protected:
        ~Member() { Leave(); }

        /// A second call does nothing.
        void Join(MatchScripts& scripts) {
            if (link_) return;
            link_ = &scripts.first_;
            next_ = scripts.first_;
            if (next_) next_->link_ = &next_;
            scripts.first_ = this;
        }
        /// Lets go of everything. The member itself may be gone afterwards.
        virtual void Clear() = 0;

    private:
        friend class MatchScripts;
        void Leave() {
            if (!link_) return;
            *link_ = next_;
            if (next_) next_->link_ = link_;
            link_ = nullptr;
        }

        Member** link_ = nullptr;  // what points to this one
        Member* next_ = nullptr;
    };

    MatchScripts() = default;
    MatchScripts(const MatchScripts&) = delete;
    MatchScripts& operator=(const MatchScripts&) = delete;
    ~MatchScripts() { End(); }

    /// Call it first when a match ends, while all that scripts deal with is still there. No task runs any more, and
    /// what would follow one that calls it does not come either.
    void End() {
        ended_ = true;
        while (Member* member = first_) {
            member->Leave();
            member->Clear();
        }
    }
    bool HasEnded() const { return ended_; }

private:
    Member* first_ = nullptr;
    bool ended_ = false;
};

}  // namespace Vornholt::Game::Core
