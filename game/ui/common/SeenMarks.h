/// Which of the things marked "new" the player has had in view. Only these lose their mark when he leaves the list; what lies
/// further down, or on a tab that he has not opened, is still new the next time.
#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <vector>

class FList;

/// For red dots: whether something has come since the player last looked into the list. What he has left unseen there keeps
/// its mark, but calls him no more.
bool HasNews(const std::vector<int64_t>& marks);

/// Takes the marks off pupils who have been trained or put into a team, off weapons in use, and off cores that are worn or have
/// a level: whoever uses a thing knows it, even if he has never met it in a list.
void ClearMarksOfUsedThings();

class SeenMarks
{
public:
	/// Once a frame. `idOf` gives what stands in `marks` for the item at that place of the list.
	void Look(const FList& list, const std::vector<int64_t>& marks, const std::function<int64_t(int index)>& idOf);
	/// Marks of things that have gone meanwhile go as well, or their red dot would never do so.
	void TakeFrom(std::vector<int64_t>& marks, const std::function<bool(int64_t id)>& isThere);

private:
	std::set<int64_t> _seen;
	bool _wasOpen = false;
};
