/*
 * Introduces a new unit with a picture, a line of text and its voice. SetData finds the table row,
 * WaitShowCheck stops on a missing row and loads the clip, and InitComponent then uses the row
 * untested. OnOpenAniEnd starts the voice and the timer that closes the popup, and deactivation
 * stops both.
 */
#include "game/ui/unit/UIUnitJoinPopup.h"

#include "game/base/Application.h"
#include "game/screens/PupilPictures.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"

static constexpr float kShortestShowing = 5;

static void ShowArrival(const std::vector<Object*>& scenes, bool isShown, const std::string& picture)
{
	for (Object* scene : scenes)
	{
		scene->SetActive(isShown);
		if (isShown)
			scene->FindChild("Figure")->Find<Picture>()->SetPath(picture);
	}
}

void UIUnitJoinPopup::SetData(int unitTableID) { _tableData = GameInfo::Instance().GameTable->FindUnit(unitTableID); }

Task UIUnitJoinPopup::WaitShowCheck()
{
	if (!_tableData)
		throw std::runtime_error("The unit that joins has no row in the table.");
	const std::string address = Format("Sound/Fx/Voice/{0}/{1}_lobby_chargacha.ogg", _tableData->Icon, _tableData->ID);
	_clip = co_await ResourceMgr::Instance().LoadAssetAsync<AudioClip>(address, Application::Instance().ResType());
}

void UIUnitJoinPopup::InitComponent()
{
	// A timer left from an earlier showing would close this one too soon.
	_closing.Cancel();
	kUnitJoinLabel->SetText(Text(Format("lobby_chargacha_{0}", _tableData->ID)));
	const bool isLegend = _tableData->Rarity == eRarityType::Rarity_Legend;
	const std::string picture = GetPupilPicture(_tableData->Icon, ePupilPose::Arrival);
	// Both sets are handled each time, so the one from an earlier showing is switched off.
	ShowArrival(kEpicObjs, !isLegend, picture);
	ShowArrival(kLegendObjs, isLegend, picture);
	kStarList.back()->SetActive(isLegend);
	kStarGrid->Reposition();
}

void UIUnitJoinPopup::OnOpenAniEnd()
{
	if (_clip)
		SoundManager::Instance().PlaySnd(eSndType::Voice, _clip, eAudioMixerType::Master_Voice);
	// A clip of 7 seconds gives 8; one of 3 seconds, or none, gives the minimum of 5.
	_closing.Start(DelayClosePopup(std::max(kShortestShowing, _clip ? _clip->Length() + 1 : 0)));
}

Task UIUnitJoinPopup::DelayClosePopup(float seconds)
{
	PlayAnimtion("UnitJoinPopupIntro");
	co_await RealSeconds(seconds);
	CloseUI();
}

void UIUnitJoinPopup::OnDeactivated()
{
	_closing.Cancel();
	if (_clip && !GetWorld().IsQuitting())
		SoundManager::Instance().StopSnd(eSndType::Voice, eAudioMixerType::Master_Voice);
}
