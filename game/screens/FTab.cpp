/*
 * Turns toggles into tabs and switches whose owner has the last word. A click does not flip a
 * toggle directly: the mayChange hook passes it to OnClickTab or SetToggle, which ask the callback
 * and, if it agrees, set the toggle themselves. _isTurning is true only around that Set, and only
 * then does the hook let a change through.
 */
#include "game/screens/FTab.h"

#include "engine/widget/Label.h"
#include "engine/widget/Toggle.h"
#include "game/base/Formats.h"

#include <string>
#include <utility>

static void ShowChild(const Object& parent, std::string_view name, bool isShown)
{
	if (Object* child = parent.FindChild(name))
		child->SetActive(isShown);
}

// Tabs ---------------------------------------------------------------------------------------------------------------

void FTab::OnCreated()
{
	for (int index = 0; Toggle* tab = TabAt(index); index++)
		// The bar decides, not the toggle that was clicked.
		tab->mayChange = [this, index](bool) {
			if (!_isTurning)
				OnClickTab(index);
			// By now Turn has put the flag back to false, so the click's own flip is refused and
			// the state that Turn set remains.
			return _isTurning;
		};
}

void FTab::OnActivated()
{
	if (disableOnStart)
		DisableTab();
	else
		SetTab(kSelectTab, SelectEvent::Enable);
}

Toggle* FTab::TabAt(int index) const
{
	// Only children with a toggle count down: with a label, tab A and tab B, index 1 passes A and
	// returns B. A negative index or one past the end gives null, which ends the loops over all
	// tabs.
	for (const Object* child : Owner().Children())
		if (Toggle* tab = child->Find<Toggle>(); tab && index-- == 0)
			return tab;
	return nullptr;
}

void FTab::SetTab(int index, SelectEvent cause)
{
	// Written before the question, so the callback already reads the new choice; a refusal puts
	// the old one back.
	const int before = std::exchange(kSelectTab, index);
	if (EventCallBack && !EventCallBack(index, cause))
	{
		kSelectTab = before;
		return;
	}
	// An index that fits no tab, such as -1, turns them all off.
	for (int i = 0; TabAt(i); i++)
		Turn(i, i == index);
}

void FTab::OnClickTab(int index)
{
	if (!multiTab)
		SetTab(index, SelectEvent::Click);
	else if (!EventCallBack || EventCallBack(index, SelectEvent::Click))
		Turn(index, !GetTabButtonSelectCheck(index));
}

void FTab::Turn(int index, bool isOn)
{
	Toggle* tab = TabAt(index);
	if (!tab)
		return;
	// The former value is put back rather than false, so a Turn from within Set does not end the
	// outer one's permission.
	const bool outer = std::exchange(_isTurning, true);
	tab->Set(isOn);
	_isTurning = outer;
	FComponent* page = static_cast<size_t>(index) < pages.size() ? pages[static_cast<size_t>(index)] : nullptr;
	if (!page)
		return;
	page->Owner().SetActive(isOn);
	if (isOn)
		page->Renewal();
}

// Asks no callback and leaves kSelectTab alone, so that number may name a tab that is off.
void FTab::DisableTab()
{
	for (int i = 0; TabAt(i); i++)
		Turn(i, false);
}

void FTab::DisableTabAnotherIndex(int index)
{
	for (int i = 0; TabAt(i); i++)
		if (i != index)
			Turn(i, false);
}

void FTab::SetEnabled(int index, bool enabled, bool showCheck)
{
	Toggle* tab = TabAt(index);
	if (!tab)
		return;
	tab->SetEnabled(enabled);
	ShowChild(tab->Owner(), "LockSpr", !showCheck && !enabled);
	ShowCheck(index, showCheck);
}

void FTab::ShowCheck(int index, bool isShown)
{
	if (const Toggle* tab = TabAt(index))
		ShowChild(tab->Owner(), "CheckSpr", isShown);
}

bool FTab::GetTabButtonSelectCheck(int index) const
{
	const Toggle* tab = TabAt(index);
	return tab && tab->Value();
}

void FTab::SetTexts(int index, std::initializer_list<const char*> labels, std::string_view text)
{
	if (const Toggle* tab = TabAt(index))
		for (const char* path : labels)
			if (const Object* label = tab->Owner().FindChild(path))
				label->Find<Label>()->SetText(text);
}

void FTab::SetTabLabel(int index, std::string_view text) { SetTexts(index, { "SelSpr/SelLabel", "Spr/Label" }, text); }

void FTab::SetTabCountLabel(int index, int count) { SetTexts(index, { "SelSpr/CountLabel", "Spr/CountLabel" }, ToCount(count)); }

void FTab::SetTabLabelAlpha(int index, float alpha)
{
	if (const Toggle* tab = TabAt(index))
		for (Label* label : tab->Owner().FindAllInTree<Label>(true))
			label->SetAlpha(alpha);
}

// One switch ---------------------------------------------------------------------------------------------------------

void FToggle::OnCreated()
{
	Toggle& toggle = *Owner().Find<Toggle>();
	toggle.mayChange = [this](bool isOn) {
		if (!_isTurning)
			SetToggle(isOn ? ON : OFF, SelectEvent::Click);
		return _isTurning;
	};
}

void FToggle::SetToggle(int index, SelectEvent cause)
{
	const int before = std::exchange(kSelect, index);
	bool isAllowed = !EventCallBack || EventCallBack(index, cause);
	// Both are asked, but this answer replaces the first: false and then true allows the change.
	if (EventCallBackToggle)
		isAllowed = EventCallBackToggle(index, cause, *this);
	if (!isAllowed)
	{
		kSelect = before;
		return;
	}
	const bool outer = std::exchange(_isTurning, true);
	Owner().Find<Toggle>()->Set(index == ON);
	_isTurning = outer;
}

void FToggle::SetTextLabel(std::string_view text)
{
	for (Label* label : Owner().FindAllInTree<Label>())
		label->SetText(text);
}
