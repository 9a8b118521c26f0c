/// Tabs and switches whose owner may refuse a choice.
///
///     <tabs name="kTab" kSelectTab="0">
///       <use template="Button/Tab" key="Mail_Tab_All" pos="-180 0"/>
///       <use template="Button/Tab" key="Mail_Tab_Gift" pos="0 0"/>
///     </tabs>
///
///     kTab->EventCallBack = [this](int index, SelectEvent) { return OnTab(index); };
#pragma once

#include "game/screens/FComponent.h"

#include <functional>
#include <initializer_list>
#include <string_view>
#include <vector>

class Toggle;

/// Why something was chosen.
enum class SelectEvent
{
	Enable, // the bar has appeared
	Click,
	Code,
};

/// False refuses the choice.
using OnEventTabSelect = std::function<bool(int index, SelectEvent cause)>;

/// The toggles right below it, in their order, are its tabs. One is chosen at a time, or several with `multiTab`.
class FTab : public Component
{
public:
	FIELDS(FTab, pages, kSelectTab, disableOnStart, multiTab)

	OnEventTabSelect EventCallBack;

	std::vector<FComponent*> pages; // the page of each tab, if tabs have any
	int kSelectTab = 0;
	bool disableOnStart = false; // appears without any choice
	bool multiTab = false;       // each click turns one tab on or off

	void SetTab(int index, SelectEvent cause = SelectEvent::Code);
	void OnClickTab(int index);
	/// Switches all off, one, or all others.
	void DisableTab();
	void DisableTab(int index) { Turn(index, false); }
	void DisableTabAnotherIndex(int index);

	/// A tab that cannot be chosen carries a lock, and one with a check a check mark instead.
	void SetEnabled(int index, bool enabled, bool showCheck = false);
	void ShowCheck(int index, bool isShown);
	void SetTabLabel(int index, std::string_view text);
	void SetTabLabelAlpha(int index, float alpha);
	void SetTabCountLabel(int index, int count);
	bool GetTabButtonSelectCheck(int index) const;

protected:
	void OnCreated() override;
	void OnActivated() override;

private:
	/// Looked up each time: screens set up their tabs before they are seen for the first time.
	Toggle* TabAt(int index) const;
	void Turn(int index, bool isOn);
	/// Each tab has its texts twice: as it looks when it is chosen, and when it is not.
	void SetTexts(int index, std::initializer_list<const char*> labels, std::string_view text);

	bool _isTurning = false;
};

/// One switch: on is state 0, off is state 1. Stands on the object of a toggle.
class FToggle : public Component
{
	FIELDS(FToggle, kSelect)

public:
	enum eToggleType
	{
		ON,
		OFF,
	};

	OnEventTabSelect EventCallBack;
	/// Asked after the other; where it is set, its answer decides.
	std::function<bool(int index, SelectEvent cause, FToggle& toggle)> EventCallBackToggle;

	int State() const { return kSelect; }
	/// Takes an eToggleType or its number: 0 is on.
	void SetToggle(int index, SelectEvent cause = SelectEvent::Code);
	void SetToggle(bool isOn) { SetToggle(isOn ? ON : OFF); }
	void SetActive(bool active) { Owner().SetActive(active); }
	void SetTextLabel(std::string_view text);

protected:
	void OnCreated() override;
	void OnActivated() override { SetToggle(kSelect, SelectEvent::Enable); }

private:
	int kSelect = ON;
	bool _isTurning = false;
};
