/*
 * Helpers that the school screens call: checks of the player's standing, cleaning of text, opening
 * and closing of screens, and a few displays. They read the shared GameInfo, and the request gate
 * also keeps its next opening time there. The drop-down list at the end runs its animation as a
 * task, while its flag already holds the state it is moving to.
 */
#include "game/ui/school/SchoolCommon.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Text.h"
#include "engine/widget/InputField.h"
#include "game/base/Formats.h"
#include "game/requests/LobbyChecks.h"
#include "game/rules/Levels.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/screens/PupilPictures.h"
#include "game/screens/Screen.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIGaugeUnit.h"

eSchoolMemberType MySchoolGrade(const GameInfo& info)
{
	// A member entry alone is not enough: a player who has not joined gets None even if the data
	// still lists him.
	const SchoolMemberData* me = info.SchoolData->FindMember(info.UserData.UUID);
	return me && info.UserData.IsJoin() ? me->MemberType : eSchoolMemberType::None;
}

bool PassSchoolRequestGate(const GameInfo& info)
{
	const DateTime now = GetCurrentServerTime(info);
	// A refusal leaves the time as it is, so repeated attempts do not lengthen the wait. With an
	// interval of 5 seconds, a pass at second 10 blocks until second 15, when the equal time lets
	// the next one through.
	if (info.SchoolInfoUpdateTime > now)
		return false;
	GameInfo::Notes().SchoolInfoUpdateTime = now.AddSeconds(info.GameConfig.SchoolSearchTimeSec);
	return true;
}

// Text ----------------------------------------------------------------------------------------------------------------

std::string ToArgument(std::string_view text)
{
	constexpr int kLongest = 24; // no honest name is longer, and the sentence around it must stay readable
	// Neutralized before it is measured, so the limit applies to the text as it will be inserted.
	// A name of 30 units keeps its first 24 and gains an ellipsis.
	std::string name = GetNeutralizeString(ToPrintable(text));
	return Utf16Length(name) > kLongest ? std::string(CutToUtf16(name, kLongest)) + "…" : name;
}

std::string ToOneLine(std::string_view text, int maxUnits)
{
	std::string line(text);
	// The pairs come before their single characters, otherwise one line break of two characters
	// would leave two spaces.
	for (const char* lineBreak : { "\r\n", "\r", "\n", "\\r\\n", "\\n", "\\r" })
		line = Replace(line, lineBreak, " ");
	return std::string(CutToUtf16(line, maxUnits));
}

void LimitToOneLine(InputField& field, int maxLength, std::function<void()> changed)
{
	// Handles single characters as they are typed; the handler below cleans the value as a whole.
	field.filter = [](const std::string& text, size_t place, char32_t typed) {
		return typed == U'\n' ? U' ' : GetInputFieldFilteredChar(text, place, typed);
	};
	field.changed.Add([&field, maxLength, changed = std::move(changed)] {
		// With a `maxLength` of 10 and an AddInputLength of 5, the text is cut at 15 units.
		const std::string line = ToOneLine(field.Value(), maxLength + GameInfo::Instance().GameConfig.AddInputLength);
		if (line != field.Value())
			field.SetValue(line, true);
		// Comes last so that the callback reads the cleaned text from the field.
		if (changed)
			changed();
	});
}

// Screens -------------------------------------------------------------------------------------------------------------

void ShowSchoolToast(std::string_view key) { ShowToast(Text(key)); }

Task ReadSchoolOrClose(FComponent& screen)
{
	const GameInfo& info = GameInfo::Instance();
	co_await SchoolInfoCheck();
	// If the flag is still set after the check, the data is still stale and the screen is hidden.
	// A player without a school is let through.
	if (info.UserData.IsJoin() && info.IsRefreshSchoolData)
		FManager::Instance().HideUI(screen, false);
}

void ReturnToSchoolMap()
{
	FManager& manager = FManager::Instance();
	manager.HideAll(manager.IsActiveUI(eScreen::SchoolPopup) ? eScreen::SchoolPopup : eScreen::MainPopup);
}

void ShowGrantedRewards()
{
	if (!GameInfo::Instance().RewardList.empty())
		FManager::Instance().ShowUI(eScreen::RewardGetPopup);
}

// Widgets -------------------------------------------------------------------------------------------------------------

std::string SchoolLanguageName(eLANGUAGE language)
{
	const bool isKnown = language >= eLANGUAGE::KOR && language <= eLANGUAGE::ESP; // it comes from another client
	return isKnown ? Text(Format("LANGUAGE_{0}", EnumName(language))) : "-";
}

void ShowLevelGauge(UIGaugeUnit& gauge, int group, int level, int exp)
{
	const GameInfo& info = GameInfo::Instance();
	// At the highest level the gauge is full, whatever `exp` says.
	if (level >= GetMaxLevel(info, group))
		return gauge.InitGaugeUnit(1, Text("ArtifactsCreate_BtnCntMax"));
	const float fill = Clamp01(GetExpGauge(info, group, level, exp));
	gauge.InitGaugeUnit(fill, ToPercent(fill * 100));
}

void ShowDepartmentLevels(std::span<Label* const> labels, const SchoolMemberData& member)
{
	// Stops at the shorter of the two, so surplus labels keep their text.
	for (size_t i = 0; i < std::min(labels.size(), member.DepartmentLevels.size()); i++)
		labels[i]->SetText(Text("Lv", member.DepartmentLevels[i]));
}

std::string GetMemberFigureTexture(const GameInfo& info, int mainCharId)
{
	const UserMarkRow* mark = info.GameTable->FindUserMark(mainCharId);
	// A portrait that is missing or does not show a unit is replaced by the mark that
	// GetUserMarkID gives for units. If that has no row either, the result is empty.
	if (!mark || mark->GroupID != eREWARDTYPE::UNIT)
		mark = info.GameTable->FindUserMark(GetUserMarkID(info, eREWARDTYPE::UNIT, 0));
	return mark ? GetPupilPicture(mark->Image, ePupilPose::Greet) : "";
}

std::string GetDepartmentIconName(eDepartmentType type) { return Format("icoDepartment{0}_Big", EnumName(type)); }

void UIDropListUnit::Toggle()
{
	if (!_moving.IsRunning())
		SetOpen(!_isOpen);
}

void UIDropListUnit::Reset()
{
	// Cancelled first, because a running Play would otherwise set the visibility again at its end.
	_moving.Cancel();
	_isOpen = false;
	SetActive(false);
}

void UIDropListUnit::SetOpen(bool isOpen)
{
	// The flag changes before the animation ends. Closing a list that is already closed does
	// nothing and plays no clip.
	if (std::exchange(_isOpen, isOpen) != isOpen)
		_moving.Start(Play(isOpen));
}

Task UIDropListUnit::Play(bool isOpen)
{
	// A closed list is inactive, so it must be switched on before its clip can be seen.
	SetActive(true);
	// No lower than the buttons that show.
	constexpr int kEdges = 12, kButtonPitch = 52;
	// Three buttons give 12 + 3 * 52 = 168.
	Owner().FindChild("Back")->Find<Widget>()->SetHeight(
		kEdges + kButtonPitch * static_cast<int>(Owner().FindAllInTree<Button>().size()));
	ClipPlayer& clips = *Owner().Find<ClipPlayer>();
	clips.Play(isOpen ? "UnitPopupDropdownButtonOpen" : "UnitPopupDropdownButtonClose");
	co_await Until([&clips] { return !clips.IsPlaying(); });
	// Waits for the clip, so that a closing list stays visible until it has finished.
	SetActive(isOpen);
}
