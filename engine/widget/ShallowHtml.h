#pragma once

#include <string>
#include <string_view>

/// A page whose elements are nested no deeper than any page needs: the tags beyond that are left out, and their texts stay. The
/// HTML library takes minutes for tables that stand in each other, and its parser for thousands of open elements.
///
/// Scripts, drawings, lists to choose from, text fields, plugins and comments are left out as well: within them, end tags do not
/// count. What remains of "<" begins a tag that was counted, whatever the parser makes of broken pages.
std::string ToShallowHtml(std::string_view html);

/// A style sheet without comments. Empty if its rules are nested deeper than any page needs: the HTML library copies the rest of
/// the sheet for each level.
std::string ToShallowCss(std::string_view css);
