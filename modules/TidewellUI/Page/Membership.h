#pragma once

#include <set>
#include <type_traits>

#include "views/Binding.h"

/// Whether `member` is in a set that someone else owns. Setting it puts the member in or takes it out.
template <class Member>
Binding<bool> membership(Binding<std::set<Member>> set, std::type_identity_t<Member> member) {
  return {[=] { return set.get().contains(member); },
          [=](bool isMember) {
            std::set<Member> members = set.get();
            if (isMember) {
              members.insert(member);
            } else {
              members.erase(member);
            }
            set.set(std::move(members));
          }};
}
