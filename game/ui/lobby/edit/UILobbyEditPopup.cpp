/*
 * Edits the lobby's theme and its characters in a working copy, _editData. InitComponent copies
 * the current theme, each choice changes the copy and passes it to the LobbyUIManager, and Renewal
 * redraws the popup from it. OnDeactivated saves the result. Choices act on the position
 * _selCharIndex, where -1 means none, and _hasJustPlaced lets the next pupil go to a free
 * position. _arranged remembers the arrangement of each theme left while the popup is open.
 */
#include "game/ui/lobby/edit/UILobbyEditPopup.h"

#include "engine/device/Input.h"
#include "engine/widget/UIEvents.h"
#include "game/base/FSaveData.h"
#include "game/base/Formats.h"
#include "game/characters/stage/DragScale.h"
#include "game/rules/LobbyPlaces.h"
#include "game/screens/UIEffects.h"
#include "game/ui/common/Messages.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/lobby/scenery/LobbyThema.h"

#include <cmath>

// Returns whether the change is accepted. An Enable event is refused and stores nothing.
static bool SaveSwitch(eSAVETYPE setting, int index, SelectEvent cause)
{
	if (cause != SelectEvent::Enable)
		FSaveData::Instance().SetValue(setting, index == FToggle::ON);
	return cause != SelectEvent::Enable;
}

LobbyUIManager& UILobbyEditPopup::Lobby() const { return dynamic_cast<LobbyUIManager&>(Manager()); }

// Life ---------------------------------------------------------------------------------------------------------------

void UILobbyEditPopup::OnAwake()
{
	kMainTab->EventCallBack = [this](int index, SelectEvent cause) { return OnCallBack_MainTab(index, cause); };
	kBGFList->Connect([this] { return _themes.size(); },
		[this](UILobbyThemaListSlot& row, int index) {
			const LobbyThemeRow& theme = *_themes[index];
			// The capture refers to the table row itself, not to the local reference, so it still
			// holds when the tap comes later.
			row.UpdateSlot(theme, theme.ID == _editData.ThemaID, [this, &theme] { OnCallBack_BackGround(theme.ID); });
		});
	kCharacterFList->Connect(
		[this] { return _units.size(); }, [this](UILobbyThemaCharSlot& row, int index) { UpdateCharacterRow(row, index); });
	kGyroToggle->EventCallBack = [this](int index, SelectEvent cause) { return OnCallBack_GyroToggle(index, cause); };
	kDialogueToggle->EventCallBack = [](int index, SelectEvent cause) {
		return SaveSwitch(eSAVETYPE::LOBBY_DIALOGUE, index, cause);
	};
}

void UILobbyEditPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	_editData.Copy(Lobby().GetCurrentThemaData());
	// Arrangements remembered from an earlier opening must not return in place of saved ones.
	_arranged.clear();
	FadeMain(false);
	_units = GetPlaceableUnits(info);
	_themes = GetSelectableThemes(info);
	kMainTab->SetTab(static_cast<int>(eTabType::BG));
	_selCharIndex = 0;
	_hasJustPlaced = false;
	_isRefreshScroll = true;
	kGyroToggle->SetToggle(info.Settings.GetValueToBoolean(eSAVETYPE::GYRO_ENABLE, true));
	kDialogueToggle->SetToggle(info.Settings.GetValueToBoolean(eSAVETYPE::LOBBY_DIALOGUE, true));
}

void UILobbyEditPopup::OnDeactivated()
{
	_dragX.reset();
	// Saving comes before the check below, so it also happens on quitting or when the lobby is
	// gone.
	Save();
	if (LobbyUIManager* lobby = LobbyUIManager::Instance(); lobby && !GetWorld().IsQuitting())
	{
		FadeMain(true);
		lobby->ClearNotUseModel();
	}
}

void UILobbyEditPopup::Save() const
{
	if (!_editData.TableData)
		return;
	_editData.SaveThema(GameInfo::Instance());
	FSaveData::Instance().Save();
}

void UILobbyEditPopup::FadeMain(bool isFadeIn) const
{
	if (UIMainPopup* main = Manager().GetActiveUI<UIMainPopup>())
		main->SetFade(isFadeIn);
}

// Showing ------------------------------------------------------------------------------------------------------------

void UILobbyEditPopup::Renewal()
{
	const bool isUnitTab = _tabType == eTabType::Unit;
	for (Object* object : kBGObjList)
		object->SetActive(!isUnitTab);
	for (Object* object : kCharObjList)
		object->SetActive(isUnitTab);
	if (const LobbyThemeRow* theme = _editData.TableData)
	{
		kBGUnitCountLabel->SetText(ToCount(theme->MaxNum));
		kBGNameLabel->SetKey(theme->Name);
	}
	ShowPositions();
	ShowIdles();
	ShowNumbers();
	FList& list = isUnitTab ? *kCharacterFList : *kBGFList;
	// The flag is used up here: the first redraw after opening or a tab change refreshes the list
	// in full, and later ones leave it where the player scrolled.
	std::exchange(_isRefreshScroll, false) ? list.RefreshAllItem() : list.RefreshNotMoveAllItem();
}

void UILobbyEditPopup::ShowPositions()
{
	// Bounded by both the theme and the stored list, so PosList is never read past its end.
	// Without a theme it is 0.
	const int capacity = std::min<int>(_editData.TableData ? _editData.TableData->MaxNum : 0, _editData.PosList.size());
	for (int i = 0; i < std::ssize(kSelectCharSlotList); ++i)
	{
		UILobbyThemaCharSlot& slot = *kSelectCharSlotList[i];
		slot.SetActive(i < capacity);
		if (i >= capacity)
			continue;
		// A position whose TID is not among the placeable units is drawn as empty.
		const auto unit = std::ranges::find(_units, _editData.PosList[i].TID, &UnitRow::ID);
		slot.UpdateSlot(unit == _units.end() ? nullptr : *unit, [this, i] { OnCallBack_Position(i); });
		// After UpdateSlot, which clears the selection and the number.
		slot.SetSelectSpr(i == _selCharIndex);
		slot.SetNumber(true, i + 1);
	}
}

void UILobbyEditPopup::ShowIdles()
{
	kDropdownRoot->SetActive(_selCharIndex >= 0);
	// With nothing selected the loop must not run, since -1 would index PosList.
	for (size_t i = 0; _selCharIndex >= 0 && i < kLobbyIdles.size(); ++i)
	{
		const eAnimation idle = kLobbyIdles[i];
		kDropdownSlotList.at(i)->UpdateSlot(
			idle, idle == _editData.PosList[_selCharIndex].Anim, [this, idle] { OnCallBack_AnimSlot(idle); });
	}
}

void UILobbyEditPopup::ShowNumbers()
{
	_numbered = Lobby().GetThemaPrefData();
	// The loaded theme may be absent or still the previous one. Its ID must match, or the numbers
	// would float over the wrong places.
	const bool areShown = _tabType == eTabType::Unit && _numbered && _numbered->ThemaID == _editData.ThemaID;
	for (int i = 0; i < std::ssize(kCharNumList); ++i)
	{
		const bool isShown = areShown && i < std::ssize(_numbered->kCharPosList);
		kCharNumList[i]->SetActive(isShown);
		if (isShown)
			kCharNumList[i]->UpdateSlot(
				i, i == _selCharIndex, *_numbered->kCharPosList[i], deltaY, [this, i] { OnCallBack_Position(i); });
	}
}

void UILobbyEditPopup::UpdateCharacterRow(UILobbyThemaCharSlot& row, int index)
{
	// Position is -1 for a unit that is not placed, which hides its number; position 2 is shown as
	// 3.
	const int tid = _units[index]->ID, position = FindPosition(_editData, tid);
	row.UpdateSlot(_units[index], [this, tid] { OnCallBack_CharacterSlot(tid); });
	row.SetSelectSpr(position >= 0);
	row.SetNumber(position >= 0, position + 1);
}

// Choices ------------------------------------------------------------------------------------------------------------

bool UILobbyEditPopup::OnCallBack_MainTab(int index, SelectEvent cause)
{
	const auto tab = static_cast<eTabType>(index);
	// Recorded for every cause, so a tab set by code counts too, though only a click redraws.
	const bool isSame = std::exchange(_tabType, tab) == tab;
	if (cause != SelectEvent::Click)
		return true;
	if (isSame)
		return false;
	_isRefreshScroll = true;
	Renewal();
	return true;
}

void UILobbyEditPopup::OnCallBack_BackGround(int themaId)
{
	// Stored before the move, so that coming back to this theme restores the changes made to it.
	_arranged[_editData.ThemaID] = _editData;
	if (const auto known = _arranged.find(themaId); known != _arranged.end()) // he only had a look at the other
		_editData.Copy(known->second);
	else
		MoveToTheme(GameInfo::Instance(), _editData, themaId);
	Lobby().ChangeLobbyBG(_editData);
	// The old index may lie beyond what the new theme holds.
	_selCharIndex = 0;
	_hasJustPlaced = false;
	Renewal();
}

void UILobbyEditPopup::OnCallBack_Position(int index)
{
	// Tapping the selected position 2 again gives -1, but right after a pupil was placed there it
	// stays 2.
	_selCharIndex = index == _selCharIndex && !_hasJustPlaced ? -1 : index; // after a choice the next pupil would go elsewhere
	_hasJustPlaced = false;
	Renewal();
}

void UILobbyEditPopup::OnCallBack_CharacterSlot(int tid)
{
	// A TID of 0 marks a free position.
	const int free = FindPosition(_editData, 0);
	// Several pupils can be tapped in a row: after one is placed, the next unplaced one goes to
	// the first free position and does not replace it. The list may be longer than the theme
	// allows, hence the check against MaxNum.
	if (_hasJustPlaced && FindPosition(_editData, tid) < 0 && free >= 0 && free < _editData.TableData->MaxNum)
		_selCharIndex = free;
	if (_selCharIndex >= 0)
	{
		PlaceUnit(_editData, _selCharIndex, tid);
		// True only if the position now holds the tapped pupil.
		_hasJustPlaced = _editData.PosList[_selCharIndex].TID == tid;
		Lobby().ChangeLobbyUnit(_editData);
	}
	else if ((_selCharIndex = FindPosition(_editData, tid)) < 0)
	{
		// Reached when no position is selected and the pupil has none; a pupil already placed gets
		// his position selected instead.
		ShowToast(Text("OnAck_LobbyCharacterEdit"));
		TweenerPlay(*kSelectCharObj);
	}
	Renewal();
}

void UILobbyEditPopup::OnClick_TutorialCharSelect()
{
	if (!_units.empty())
		OnCallBack_CharacterSlot(_units.front()->ID);
}

void UILobbyEditPopup::OnCallBack_AnimSlot(eAnimation idle)
{
	// Needs a selected position, and the dropdown is shown only with one; at() would throw for -1.
	_editData.PosList.at(_selCharIndex).Anim = idle;
	Lobby().ChangeLobbyUnitAnim(_selCharIndex, idle);
	Renewal();
}

bool UILobbyEditPopup::OnCallBack_GyroToggle(int index, SelectEvent cause)
{
	if (!SaveSwitch(eSAVETYPE::GYRO_ENABLE, index, cause))
		return false;
	Lobby().ChangeThemaGyroEnable();
	// Only the player's own click gets the message. The setting is stored even if this theme does
	// not use it.
	if (const LobbyThemeRow* theme = _editData.TableData;
		theme && theme->UseGyro == 0 && cause == SelectEvent::Click && index == FToggle::ON)
		ShowToast(Text("OnAck_GyroscopeFailedMessage", Text(theme->Name)));
	return true;
}

void UILobbyEditPopup::OnFrame()
{
	if (_numbered != Lobby().GetThemaPrefData()) // it has finished loading
		ShowNumbers();
	const Input& input = GetWorld().Get<Input>();
	const Vec2 pointer = input.PointerPosition();
	// Releasing the pointer, leaving the tab or losing the selection ends the drag.
	if (_tabType != eTabType::Unit || _selCharIndex < 0 || !input.IsPointerDown())
		return _dragX.reset();
	// A turn must begin on kTurnArea, but goes on when the pointer leaves it.
	if (input.PointerWentDown() && GetWorld().Get<UIEvents>().ObjectAt(pointer) == kTurnArea)
		_dragX = pointer.x;
	if (!_dragX)
		return;
	float& rot = _editData.PosList[_selCharIndex].Rot;
	// Previous x minus the current one: moving right from 100 to 110 gives -10 before scaling. The
	// exchange also stores the new x for the next frame.
	rot += (std::exchange(*_dragX, pointer.x) - pointer.x) * DragScale(GetWorld()) * kTurnPerPixel;
	// Wraps into one turn: -10 becomes -10 + 360 = 350, and 370 becomes 10. Floor makes this work
	// for negative angles, and the clamp catches rounding at the ends.
	rot = std::clamp(rot - std::floor(rot / 360) * 360, 0.0f, 360.0f);
	Lobby().ChangeLobbyUnitRot(_selCharIndex, rot);
}
