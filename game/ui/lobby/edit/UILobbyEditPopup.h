/// The player arranges the lobby here: its theme, who stands where, in which idle and turned which way, the gyro parallax and
/// the speech box. Every change shows at once on the stage behind. There is no cancel: closing saves what is seen.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/state/SelectionData.h"
#include "game/ui/lobby/edit/EditSlots.h"

#include <map>
#include <optional>

class LobbyThema;
class LobbyUIManager;

class UILobbyEditPopup : public FComponent
{
	FIELDS(UILobbyEditPopup, kMainTab, kBGObjList, kBGFList, kBGUnitCountLabel, kBGNameLabel, kCharObjList, kCharNumList, deltaY,
		kSelectCharObj, kSelectCharSlotList, kCharacterFList, kDropdownRoot, kDropdownSlotList, kDialogueToggle, kGyroToggle,
		kTurnArea)

public:
	void InitComponent() override;
	void Renewal() override;

	// For the tutorial
	void OnClick_TutorialCharTab() { kMainTab->OnClickTab(static_cast<int>(eTabType::Unit)); }
	void OnClick_TutorialCharSelect();

protected:
	void OnAwake() override;
	void OnFrame() override;
	/// Saves here, because the screen also closes without CloseUI: by HideAll, or with the game.
	void OnDeactivated() override;
	void OnAppQuit() override { Save(); }

private:
	enum class eTabType
	{
		BG,
		Unit,
	};

	LobbyUIManager& Lobby() const;
	void Save() const;
	void FadeMain(bool isFadeIn) const;
	void ShowPositions();
	void ShowIdles();
	void ShowNumbers();
	void UpdateCharacterRow(UILobbyThemaCharSlot& row, int index);

	bool OnCallBack_MainTab(int index, SelectEvent cause);
	void OnCallBack_BackGround(int themaId);
	void OnCallBack_Position(int index);
	void OnCallBack_CharacterSlot(int tid);
	void OnCallBack_AnimSlot(eAnimation idle);
	bool OnCallBack_GyroToggle(int index, SelectEvent cause);

	FTab* kMainTab = nullptr;
	std::vector<Object*> kBGObjList; // shown on one tab only
	std::vector<Object*> kCharObjList;
	FList* kBGFList = nullptr;
	Label* kBGUnitCountLabel = nullptr;
	Label* kBGNameLabel = nullptr;
	std::vector<UILobbyEditCharNumSlot*> kCharNumList;
	float deltaY = 2;                 // metres from a position up to its number
	Object* kSelectCharObj = nullptr; // its tweens hint that a position has to be chosen first
	std::vector<UILobbyThemaCharSlot*> kSelectCharSlotList;
	FList* kCharacterFList = nullptr;
	Object* kDropdownRoot = nullptr;
	std::vector<UILobbyEditAnimSlot*> kDropdownSlotList; // one for each of kLobbyIdles
	FToggle* kDialogueToggle = nullptr;
	FToggle* kGyroToggle = nullptr;
	Object* kTurnArea = nullptr; // a drag that begins here turns the selected character

	eTabType _tabType = eTabType::BG;
	std::vector<const LobbyThemeRow*> _themes;
	std::vector<const UnitRow*> _units;
	LobbyThemaData _editData;
	std::map<int, LobbyThemaData> _arranged; // the themes that the player has left since he came
	int _selCharIndex = 0;                   // -1: none
	bool _hasJustPlaced = false;             // the next pupil goes to a free place then, not to the same
	bool _isRefreshScroll = false;
	std::optional<float> _dragX; // while a character is being turned
	Ref<LobbyThema> _numbered;   // the theme object that the numbers stand over
};
