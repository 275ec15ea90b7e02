/*
 * Keeps the members of a match in a linked list whose back links let each one leave without a
 * search.
 */
#include "game/core/script/match_scripts.h"

namespace Vornholt::Game::Core {

void MatchScripts::Member::Join(MatchScripts& scripts) {
    if (link_) return;
    link_ = &scripts.first_;
    next_ = scripts.first_;
    if (next_) next_->link_ = &next_;
    scripts.first_ = this;
}

void MatchScripts::Member::Leave() {
    if (!link_) return;
    *link_ = next_;
    if (next_) next_->link_ = link_;
    link_ = nullptr;
}

void MatchScripts::End() {
    ended_ = true;
    while (Member* member = first_) {
        // Unlinked first, as `Clear` may destroy the member.
        member->Leave();
        member->Clear();
    }
}

}  // namespace Vornholt::Game::Core
