/*
 * Shows one character out of a list on the lobby stage and lets the player page, zoom and play the
 * animations its model has. SetData fixes the list and the starting index; opening and paging then
 * draw through Renewal, which starts ListAnimations as a task because the model may appear later.
 * Paging, zooming, sliding, listing and closing first ask TakesInput, which swallows the input and
 * brings the widgets back if they were hidden.
 */
#include "game/ui/unit/UIUnitViewPopup.h"

#include "game/screens/Bars.h"
#include "game/ui/lobby/edit/ViewerSlots.h"

static LobbyUnitManager& Stage() { return LobbyUnitManager::Instance(); }

static eAnimation AnimationOf(std::string_view name) { return EnumFromName<eAnimation>(name); }

void UIUnitViewPopup::SetData(int selectIndex, std::vector<const UnitRow*> haveUnitList, OnCloseCallback callBack)
{
	_haveUnitList = std::move(haveUnitList);
	// The outer max covers an empty list: with 5 units index 9 becomes 4, with none the inner min
	// gives -1 and the result is 0.
	_selectIndex = std::max(std::min(selectIndex, static_cast<int>(_haveUnitList.size()) - 1), 0);
	_callBack = std::move(callBack);
}

void UIUnitViewPopup::OnAwake()
{
	kDropDownAnimList->Connect([this] { return _curCharViewModeAnimDataList.size(); },
		[this](UIUnitViewAnimationSlot& row, int index) {
			row.SetSlot(*_curCharViewModeAnimDataList[static_cast<size_t>(index)],
				[this](const CharViewModeRow& chosen) { OnClickUnitViewAnimSlotCallback(chosen); });
		});
}

void UIUnitViewPopup::InitComponent()
{
	Stage().Init(*kLobbyUnit);
	Stage().SetTouchCallback([this] { TakesInput(); });
	Stage().SetZoomCallback([this] {
		TakesInput();
		ShowZoom();
	});
	// Set directly, since SetActiveAllUI returns without effect while a clip is playing.
	_isActiveAllUI = true;
	kUIRoot->Show("UnitViewPopup_Open", 1);
	SetBackHomeUnitActive(true);
	kZoomSlider->SetValue(0, true);
	GetWorld().Get<Input>().SetMultiTouch(true);
}

void UIUnitViewPopup::Renewal()
{
	// Other redraws keep the model and its animation list; Page asks for a redraw from the start.
	if (!IsFromStart())
		return;
	Stage().InitLobbyUnit(*kLobbyUnit, Shown(), { .zoomRatio = 0.5f, .light = LightStatus::BookDetail });
	kNameLabel->SetText(Text(Shown().Name));
	kDropDownRoot->SetActive(false);
	_listing.Start(ListAnimations());
}

/// Those of the character's group that its model has.
Task UIUnitViewPopup::ListAnimations()
{
	// Emptied before the wait, so a list opened meanwhile shows no rows of the previous character.
	_curCharViewModeAnimDataList.clear();
	co_await Until([] { return Stage().Unit() != nullptr; });
	Stage().UpdateUnitPosition();
	ShowZoom();
	const AniEvent* model = Stage().Unit()->GetAniEvent();
	// A row needs its idle animation in the model, and its start animation too if it names one,
	// because a tap on the row plays both.
	for (const CharViewModeRow& row : GameInfo::Instance().GameClientTable->CharViewModes)
		if (model && row.Group == Shown().AniGroup && model->HasAni(AnimationOf(row.IdleAni)) &&
			(row.StartAni.empty() || model->HasAni(AnimationOf(row.StartAni))))
			_curCharViewModeAnimDataList.push_back(&row);
	kDropDownAnimList->RefreshAllItem();
}

void UIUnitViewPopup::ReEnable()
{
	FComponent::ReEnable();
	Stage().ReEnableUnit(*kLobbyUnit);
	GetWorld().Get<Input>().SetMultiTouch(true);
}

void UIUnitViewPopup::CloseUI()
{
	if (!TakesInput())
		return;
	_listing.Cancel();
	Stage().DestroyUnit(*kLobbyUnit);
	FComponent::CloseUI();
}

void UIUnitViewPopup::OnDeactivated()
{
	if (GetWorld().IsQuitting())
		return;
	GetWorld().Get<Input>().SetMultiTouch(false);
	// The exchange makes the callback one-shot, and an empty list has no character to report.
	if (const OnCloseCallback callBack = std::exchange(_callBack, nullptr); callBack && !_haveUnitList.empty())
		callBack(Shown().ID);
}

void UIUnitViewPopup::SetActiveAllUI(bool isActive)
{
	// While a clip runs the request is dropped, so the flag keeps matching the clip that was
	// started.
	if (kUIRoot->IsPlaying())
		return;
	_isActiveAllUI = isActive;
	kUIRoot->Play(isActive ? "UnitViewPopup_Open" : "UnitViewPopup_Close");
	SetBackHomeUnitActive(isActive);
}

void UIUnitViewPopup::SetBackHomeUnitActive(bool isActive)
{
	if (UIBackHomeUnit* bar = Owner().FindInTree<UIBackHomeUnit>(true))
		bar->SetActive(isActive); // transparent, it would still lead home
}

bool UIUnitViewPopup::TakesInput()
{
	if (_isActiveAllUI)
		return true;
	SetActiveAllUI(true);
	return false;
}

void UIUnitViewPopup::Page(int step)
{
	if (!TakesInput())
		return;
	const int count = static_cast<int>(_haveUnitList.size());
	// Adding count keeps the sum from going negative: with 5 units, stepping back from 0 gives 4
	// and stepping on from 4 gives 0.
	_selectIndex = (_selectIndex + step + count) % count;
	RenewalFromStart();
}

void UIUnitViewPopup::Zoom(float step)
{
	if (!TakesInput())
		return;
	Stage().ZoomBySpeed(step);
	ShowZoom();
}

void UIUnitViewPopup::ShowZoom() { kZoomSlider->SetValue(Stage().ZoomRatio(), true); }

void UIUnitViewPopup::OnSlide(float value)
{
	if (TakesInput())
		Stage().SetZoomValue(value);
}

void UIUnitViewPopup::OnClick_AnimDropDownBtn()
{
	if (!TakesInput())
		return;
	kDropDownRoot->SetActive(!kDropDownRoot->IsActiveSelf());
	kDropDownAnimList->RefreshAllItem();
}

void UIUnitViewPopup::OnClickUnitViewAnimSlotCallback(const CharViewModeRow& row)
{
	if (!TakesInput())
		return;
	if (row.StartAni.empty())
		Stage().PlayAnimation(AnimationOf(row.IdleAni), { .crossFade = false });
	else
		Stage().ChangeUnitAnimation(AnimationOf(row.StartAni), AnimationOf(row.IdleAni));
}
