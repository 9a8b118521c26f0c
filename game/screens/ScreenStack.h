/// The open screens of a scene, one above the other.
#pragma once

#include "game/screens/FComponent.h"

#include <vector>

class ScreenStack
{
public:
	/// On top, with panels above those of all others.
	void Push(FComponent& screen);
	void Drop(const FComponent& screen);
	void Clear();

	FComponent* Find(const ClassInfo& type) const;
	bool Has(const FComponent& screen) const { return Find(screen.Class()) == &screen; }
	/// The topmost of another class than the given one; none when there is none.
	FComponent* Top(const FComponent* ignored = nullptr) const;
	/// Lists to walk while screens open and close: those that are gone meanwhile read as none.
	std::vector<Ref<FComponent>> FromTop() const;
	std::vector<Ref<FComponent>> FromBottom() const;

	void HideBelow(const FComponent& page);
	/// Down to the next page, which hides the rest. The page itself, if any, is on its way out.
	void ShowFromTop(const FComponent* page, bool isReturning);
	/// After one has left, so that numbers never grow without end.
	void SpreadDepths();

private:
	std::vector<Ref<FComponent>> _screens; // the lowest first
};
