#pragma once

#include <string>
#include <string_view>

/// A page whose elements are nested no deeper than any page needs: the tags beyond that are left out, and their texts stay. The
/// HTML library takes minutes for tables that stand in each other, and its parser for thousands of open elements.
///
/// Scripts, drawings and comments are left out as well. What remains of "<" begins a tag that was counted, whatever the parser
/// makes of broken pages.
std::string ToShallowHtml(std::string_view html);
