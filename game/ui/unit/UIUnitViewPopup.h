/// A full-screen viewer for a character's model: paging, zoom, its animations, and a way to hide all widgets.
#pragma once

#include "engine/widget/Slider.h"
#include "game/characters/stage/LobbyUnitManager.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"

struct CharViewModeRow;
struct UnitRow;

class UIUnitViewPopup : public FComponent
{
	FIELDS(UIUnitViewPopup, kUIRoot, kNameLabel, kZoomSlider, kDropDownRoot, kDropDownAnimList, kLobbyUnit)
	OPERATIONS(UIUnitViewPopup, OnClick_PrevBtn, OnClick_NextBtn, OnClickZoomInBtn, OnClickZoomOutBtn, OnSlide,
		OnClick_AnimDropDownBtn, OnClick_HideUI)

public:
	/// Gets the table id of the character that was shown last.
	using OnCloseCallback = std::function<void(int unitTID)>;

	void SetData(int selectIndex, std::vector<const UnitRow*> haveUnitList, OnCloseCallback callBack = {});

	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;
	void CloseUI() override;

private:
	void OnAwake() override;
	void OnDeactivated() override;
	const UnitRow& Shown() const { return *_haveUnitList.at(static_cast<size_t>(_selectIndex)); }
	Task ListAnimations();
	void SetActiveAllUI(bool isActive);
	void SetBackHomeUnitActive(bool isActive);
	/// While the widgets are hidden, an input only brings them back.
	bool TakesInput();
	void Page(int step);
	void Zoom(float step);
	void ShowZoom();
	void OnClickUnitViewAnimSlotCallback(const CharViewModeRow& row);

	void OnClick_PrevBtn() { Page(-1); }
	void OnClick_NextBtn() { Page(1); }
	void OnClickZoomInBtn() { Zoom(0.3f); }
	void OnClickZoomOutBtn() { Zoom(-0.3f); }
	void OnSlide(float value);
	void OnClick_AnimDropDownBtn();
	void OnClick_HideUI() { SetActiveAllUI(!_isActiveAllUI); }

	ClipPlayer* kUIRoot = nullptr;
	Label* kNameLabel = nullptr;
	Slider* kZoomSlider = nullptr;
	Object* kDropDownRoot = nullptr;
	FList* kDropDownAnimList = nullptr;
	LobbyUnitController* kLobbyUnit = nullptr;

	int _selectIndex = 0;
	std::vector<const UnitRow*> _haveUnitList;
	OnCloseCallback _callBack;
	std::vector<const CharViewModeRow*> _curCharViewModeAnimDataList;
	bool _isActiveAllUI = true;
	TaskSlot _listing;
};
