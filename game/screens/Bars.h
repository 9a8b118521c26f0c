/// The bars that the framework puts on screens.
#pragma once

#include "engine/scene/Call.h"
#include "engine/widget/Label.h"
#include "engine/widget/Panel.h"
#include "game/screens/FUnit.h"

#include <functional>

class FComponent;

/// Title of a screen, the way back, the way home, and a question mark that leads to the guide.
class UIBackHomeUnit : public FUnit
{
	FIELDS(UIBackHomeUnit, kTitleBGObj, kNameLabel, kHomeBtnObj, kInfoBtnObj)
	OPERATIONS(UIBackHomeUnit, OnClick_BackBtn, OnClick_LobbyBtn, OnClick_InfomationBtn)

public:
	void UpdateSlot(int depth, const std::string& strName, bool bTitleActive, bool bhomeActive, bool binfo);
	int Depth() const { return RootPanel().Depth(); }
	void SetScale(float scale) { RootPanel().Owner().SetLocalScale(Vec3(scale)); }
	void SetAlpha(float alpha) { RootPanel().SetAlpha(alpha); }
	void SetOnCloseCallback(std::function<void()> callback) { _backBtnCallback = std::move(callback); }
	void OnClick_LobbyBtn();

private:
	void OnClick_BackBtn();
	void OnClick_InfomationBtn();
	Panel& RootPanel() const { return *Owner().Find<Panel>(); }

	Object* kTitleBGObj = nullptr;
	Label* kNameLabel = nullptr;
	Object* kHomeBtnObj = nullptr;
	Object* kInfoBtnObj = nullptr;
	std::function<void()> _backBtnCallback;
};

/// The player's currencies at the top of a screen, as the framework knows them.
class TopBar : public FUnit
{
public:
	virtual void UpdateSlot(FComponent& screen, int depth) = 0;
	virtual void RefreshUI() = 0;
	virtual void PlayAnimation(bool isOpen) = 0;
	/// For screens whose bar depends on what is chosen in them: the table has a row for each pair of values.
	virtual void ChangeTab(int main, int sub) = 0;
	virtual void SetAlpha(float alpha) = 0;
};
