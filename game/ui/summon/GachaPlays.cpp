#include "game/ui/summon/GachaPlays.h"

#include "engine/device/Input.h"
#include "game/characters/Spawn.h"
#include "game/characters/stage/WeaponPrefabManager.h"
#include "game/requests/PortalRequests.h"
#include "game/rules/SummonRules.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/services/AddressableMgr.h"
#include "game/services/SoundManager.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/summon/GachaDirectors.h"
#include "game/ui/unit/UIUnitJoinPopup.h"

namespace
{

constexpr int kSummonSound = 80, kWeaponSound = 67;
constexpr int kSummonMusic = 1010;   // its third bar begins when the gate bursts
constexpr float kSweepCovers = 0.5f; // seconds
constexpr float kSkipComesAfter = 1; // so that a double tap on the summon button skips nothing
constexpr float kLastMoment = 0.2f;  // of an entrance, when the camera has come to rest
constexpr float kLegendStays = 1.9f; // once the light is on, for whoever skips from one show to the next

DirectorUIManager& Directors() { return DirectorUIManager::Instance(); }
CommonUIManager& Overlays() { return CommonUIManager::Instance(); }
bool IsSkipped() { return Directors().IsSkip(); }

/// The second button only where the first one would stop again.
void ShowSkip(bool stopsAgain)
{
	Directors().ShowButtons(eDirectorButtonType::SKIP);
	if (UIDirectorCommonUnit* buttons = Overlays().DirectorCommonUnit())
		buttons->OfferSkipAll(stopsAgain);
}

template <class Kind>
TaskOf<Ref<Kind>> Fetch(const char* address, bool stopsMusic = true)
{
	Director* director = co_await Directors().GetDirector(address, stopsMusic);
	if (director != nullptr)
		WarmUp(director->Owner());
	co_return Ref<Kind>(dynamic_cast<Kind*>(director));
}

/// Goes on through the gate and all introductions.
void StartMusic() { SoundManager::Instance().PlayUIBgmByTID(kSummonMusic); }

Task WaitUnlessSkipped(float seconds) { co_await First(Seconds(seconds), Until(IsSkipped)); }

Task WaitForEnd(Ref<Director> director)
{
	while (director && !director->isEnd() && !IsSkipped())
		co_await NextFrame();
}

/// A new face stays until a tap, as his page promises.
void PlayUntilSeen(Director& director, bool isNew)
{
	const float last = isNew ? director.GetDuration() - kLastMoment : 0;
	director.SetLoop(last, isNew ? last + kLastMoment / 2 : 0);
	director.Play();
}

std::function<void()> QuitOf(Ref<Director> director)
{
	return [director] {
		if (director)
			director->ForceQuit();
	};
}

/// Gives its seconds.
float AnnounceRarity(eRarityType rarity)
{
	const bool isEpic = rarity == eRarityType::Rarity_Epic, isLegend = rarity == eRarityType::Rarity_Legend;
	SoundManager::Instance().PlayUISnd(isLegend ? 83 : isEpic ? 82 : 81);
	return Overlays().ShowTrans(isLegend ? eTransitionType::OUT_LEGEND
			: isEpic                     ? eTransitionType::OUT_EPIC
										 : eTransitionType::OUT);
}

// Units --------------------------------------------------------------------------------------------------------------

/// The models of one run of introductions. A unit that comes twice is made once.
class IntroModels
{
public:
	~IntroModels()
	{
		for (const Ref<DravixUnit>& model : _models)
			if (model)
				model->Owner().DestroyNow();
		if (AddressableMgr* assets = AddressableMgr::Find())
			for (const std::string& path : _loadedPaths)
				assets->ReleaseAssetByPath(path);
	}

	/// Inactive. Null if it cannot be made.
	TaskOf<DravixUnit*> Get(const UnitRow* row)
	{
		for (const Ref<DravixUnit>& model : _models)
			if (model && model->UnitTableData() == row)
				co_return model.Get();
		const bool isNew = LoadedPaths::IsNew(row->Model.Str());
		DravixUnit* model = co_await CreateDravixUnitAsync(*row, 0, false);
		if (model == nullptr)
			co_return nullptr;
		ChangeLayer(model->Owner(), eLayer::Player);
		model->AddShadowLayer(MaskOf(eLayer::Director));
		WarmUp(model->Owner());
		model->Owner().SetActive(false);
		_models.emplace_back(model);
		if (isNew)
			_loadedPaths.push_back(model->AssetPath);
		co_return model;
	}

	void HideAll() const
	{
		for (const Ref<DravixUnit>& model : _models)
			if (model)
				model->Owner().SetActive(false);
	}

private:
	std::vector<Ref<DravixUnit>> _models;
	std::vector<std::string> _loadedPaths;
};

Task ShowJoinPopup(int unitId)
{
	FManager& screens = FManager::Instance();
	const TaskHandle opening = screens.ShowUI<UIUnitJoinPopup>([unitId](UIUnitJoinPopup& popup) { popup.SetData(unitId); });
	while (screens.IsActiveUI<UIUnitJoinPopup>() ? !IsSkipped() : opening.IsRunning())
		co_await NextFrame();
	screens.HideUI<UIUnitJoinPopup>(false);
	screens.DeactiveAll(); // closing a page shows those below it
}

bool IsAtLeast(eRarityType rarity, const RewardData& reward)
{
	const UnitRow* row = reward.Type == eREWARDTYPE::UNIT ? GameInfo::Instance().GameTable->FindUnit(reward.Index) : nullptr;
	return row != nullptr && row->Rarity >= rarity;
}

/// Where the skip button stops: at new faces and at legends. Where most are new, as in a newcomer's ten letters, the rare ones
/// among them are passed by. The other button, for all, stops only at a new legend.
class Skipping
{
public:
	explicit Skipping(const std::vector<RewardData>& rewards)
		: _leastNew(2 * std::ranges::count(rewards, true, &RewardData::bNew) > std::ssize(rewards) ? eRarityType::Rarity_Epic
																								   : eRarityType::Rarity_Rare)
	{
	}

	bool StopsAtAny(std::span<const RewardData> rewards)
	{
		NoteSkip();
		return std::ranges::any_of(rewards, [this](const RewardData& reward) { return IsStop(reward); });
	}
	/// Whether he is shown. After the first skip only those at whom it stops.
	bool StopsAt(const RewardData& reward)
	{
		NoteSkip();
		if (_hasSkipped && !IsStop(reward))
			return false;
		if (IsSkipped())
			Overlays().HideDirectorCommonUI(); // a double tap on the skip button does not skip this one as well
		Directors().ClearSkip();
		return true;
	}

private:
	void NoteSkip()
	{
		_hasSkipped |= IsSkipped();
		if (Directors().IsAllSkipped())
		{
			_leastNew = eRarityType::Rarity_Legend;
			_passesCopies = true;
		}
	}
	bool IsStop(const RewardData& reward) const
	{
		return reward.bNew ? IsAtLeast(_leastNew, reward) : !_passesCopies && IsAtLeast(eRarityType::Rarity_Legend, reward);
	}

	eRarityType _leastNew;
	bool _hasSkipped = false, _passesCopies = false;
};

Task IntroduceUnits(std::vector<RewardData> rewards, bool isPortal)
{
	const Ref<UnitGachaIntroDirector> director =
		co_await Fetch<UnitGachaIntroDirector>("Director/GachaIntro/Prefab/Gacha_Spown.prefab", !isPortal);
	StartMusic();
	const GameInfo& info = GameInfo::Instance();
	IntroModels models;
	Skipping skipping(rewards);
	for (const RewardData& reward : rewards)
	{
		const std::span<const RewardData> others(std::next(&reward), std::to_address(rewards.end()));
		const UnitRow* row = reward.Type == eREWARDTYPE::UNIT ? info.GameTable->FindUnit(reward.Index) : nullptr;
		if (!director || row == nullptr || row->Rarity < eRarityType::Rarity_Rare)
			continue;
		if (!skipping.StopsAt(reward))
			continue;
		const cGachaUnitInfo* staging = info.GachaUnitInfo.FindUnit(row->ID);
		if (staging == nullptr)
		{
			Log::Error(Format("The unit {0} has no entry in GachaUnitInfo.", row->ID));
			continue;
		}
		const Ref<DravixUnit> model = co_await models.Get(row);
		if (!model || !skipping.StopsAt(reward)) // whoever came before was still to be seen
			continue;

		const float half = AnnounceRarity(row->Rarity) / 2;
		co_await WaitUnlessSkipped(half);
		director->Hide();
		models.HideAll();
		Overlays().HidePortalEffect();
		co_await WaitUnlessSkipped(half / 2);
		ShowSkip(skipping.StopsAtAny(others));
		if (!IsSkipped() && (!isPortal || reward.bNew) && row->Rarity >= eRarityType::Rarity_Epic)
			co_await ShowJoinPopup(row->ID);
		const bool wasShadowSkipped = IsSkipped(); // and not the new face that throws it
		if ((wasShadowSkipped && !reward.bNew) || !skipping.StopsAt(reward))
			continue;

		Overlays().ShowPortalEffect(*row, reward.bNew, QuitOf(director));
		director->SetGachaIntro(*model, *staging);
		PlayUntilSeen(*director, reward.bNew);
		if (wasShadowSkipped)
		{
			const auto isOver = [&director] { return !director || director->isEnd(); };
			co_await First(Seconds(kLegendStays), Until(isOver));
			ShowSkip(skipping.StopsAtAny(others));
		}
		co_await WaitForEnd(director.Get());
	}
	if (director)
		director->DestroyAllUnits();
}

/// Who stands on the tapped card comes first.
std::vector<RewardData> OrderByTap(std::vector<RewardData> drawn, int card)
{
	for (auto reward = drawn.begin(); reward != drawn.end(); ++reward)
		if (reward->Type == eREWARDTYPE::UNIT && card-- == 0)
		{
			std::rotate(drawn.begin(), reward, std::next(reward));
			break;
		}
	return drawn;
}

Task SummonUnits(bool isSingle)
{
	const Ref<UnitGachaDirector> director = co_await Fetch<UnitGachaDirector>(
		isSingle ? "Director/Gacha/drt_gacha_single.prefab" : "Director/Gacha/drt_gacha.prefab");
	if (!director)
		co_return;
	Overlays().ShowTrans(eTransitionType::CHANGE);
	SoundManager::Instance().PlayUISnd(kSummonSound);
	co_await Seconds(kSweepCovers);
	StartMusic();
	director->Play();
	co_await Seconds(kSkipComesAfter);
	const std::vector<RewardData>& drawn = GameInfo::Instance().PortalResultData.RewardList;
	ShowSkip(Skipping(drawn).StopsAtAny(drawn));
	co_await WaitForEnd(director.Get());
	director->GachaEnd();
	if (IsSkipped() && !Skipping(drawn).StopsAtAny(drawn))
		co_return;
	const std::vector<RewardData> rewards = OrderByTap(drawn, director->TappedCard().value_or(0));
	co_await IntroduceUnits(rewards, true);
}

// Weapons ------------------------------------------------------------------------------------------------------------

Task IntroduceWeapons(std::vector<RewardData> rewards, bool isPortal)
{
	const Ref<UnitWeaponGachaIntroDirector> director =
		co_await Fetch<UnitWeaponGachaIntroDirector>("Director/Gacha_Weapon_Intro/Gacha_Weapon_Spown.prefab", !isPortal);
	StartMusic();
	bool isStageTaken = false; // until then the current weapon is that of a screen
	for (const RewardData& reward : rewards)
	{
		const UnitWeaponRow* row =
			reward.Type == eREWARDTYPE::UNITWEAPON ? GameInfo::Instance().GameTable->FindUnitWeapon(reward.Index) : nullptr;
		if (!director || IsSkipped() || row == nullptr)
			continue;
		co_await WaitUnlessSkipped(AnnounceRarity(row->Rarity) / 2);
		Directors().ShowButtons(eDirectorButtonType::SKIP);
		if (IsSkipped())
			break;
		director->Hide();
		isStageTaken = true;
		co_await Overlays().CreateWeapon(*row);
		SoundManager::Instance().PlayUISnd(kWeaponSound);
		Overlays().ShowWeaponEffect(*row, reward.bNew, QuitOf(director));
		director->SetWeaponIntro(row->Rarity);
		PlayUntilSeen(*director, reward.bNew);
		co_await WaitForEnd(director.Get());
	}
	if (!isStageTaken)
		co_return;
	WeaponPrefabManager::Instance().DestroyWeapon();
	WeaponPrefabManager::Instance().ReleaseAllAssets();
}

Task SummonWeapons()
{
	const Ref<Director> director = co_await Fetch<Director>("Director/Gacha_Weapon/Gacha_Weapon_single.prefab");
	if (!director)
		co_return;
	Overlays().ShowTrans(eTransitionType::CHANGE);
	co_await Seconds(kSweepCovers);
	StartMusic();
	co_await Directors().PlayToEnd(director, eDirectorButtonType::SKIP);
	Directors().HideAll();
	if (!IsSkipped())
		co_await IntroduceWeapons(GetDrawnWeapons(GameInfo::Instance().PortalResultData), true);
}

Task OpenBox()
{
	// Too short for music of its own: that of the lobby goes on.
	const Ref<Director> director = co_await Fetch<Director>("Director/Gacha_Box/Gacha_Box.prefab", false);
	if (director)
		co_await Directors().PlayToEnd(director, eDirectorButtonType::SKIP);
}

// The frame of every play --------------------------------------------------------------------------------------------

/// While a model or the result loads, neither a director nor an overlay holds the back key, and it would close hidden screens.
struct BackKeyLock
{
	BackKeyLock() { holders++; }
	BackKeyLock(const BackKeyLock&) = delete;
	~BackKeyLock() { holders--; }

	static inline int holders = 0;
};

[[maybe_unused]] const bool kLocksBackKey = (FManager::BackKeyLocks().push_back([] { return BackKeyLock::holders > 0; }), true);

/// The overlays outlive a scene that changes in the middle of a play.
struct OverlaysGo
{
	~OverlaysGo()
	{
		if (CommonUIManager* overlays = CommonUIManager::Find())
		{
			overlays->HidePortalEffect();
			overlays->HideDirectorCommonUI();
		}
	}
};

Task Perform(Task show, bool isPortal, std::function<void()> callBack)
{
	const BackKeyLock lock;
	{
		const OverlaysGo guard;
		Directors().ClearSkip();
		// A task of its own: an error in it is logged, and the ending still comes.
		const TaskHandle running = Directors().StartTask(std::move(show));
		while (running.IsRunning())
		{
			if (FManager::Instance().GetWorld().Get<Input>().WentDown(eKey::Back))
				Directors().OnClick_Skip();
			co_await NextFrame();
		}
	}
	Directors().HideAll();
	if (isPortal)
	{
		// Not until it stands: by then the player may have started the next summon from it.
		FManager& screens = FManager::Instance();
		const TaskHandle opening = screens.ShowUI(eScreen::PortalSummonResultPopup);
		while (opening.IsRunning() && !screens.IsActiveUI(eScreen::PortalSummonResultPopup))
			co_await NextFrame();
	}
	else
		PlayLobbyMusic();
	Directors().ReturnToScreens();
	if (callBack)
		callBack();
}

TaskHandle Start(Task show, bool isPortal, std::function<void()> callBack = {})
{
	return Directors().StartTask(Perform(std::move(show), isPortal, std::move(callBack)));
}

} // namespace

TaskOf<bool> PortalSummon(std::shared_ptr<const PortalData> portal, int count, int selectCostIndex)
{
	GameInfo::Notes().PortalResultData.Init(portal, count);
	const Reply reply = co_await Send_ReqPortalSummon(portal->PortalID, count, selectCostIndex);
	if (!reply)
		co_return false;
	FManager::Instance().HideUI(eScreen::PortalSummonResultPopup);
	if (portal->TableData->RewardType == eREWARDTYPE::UNITWEAPON)
		PlayGachaUnitWepon();
	else
		PlayGachaUnit(count == 1);
	co_return true;
}

TaskHandle PlayGachaUnit(bool isSingle) { return Start(SummonUnits(isSingle), true); }

TaskHandle PlayGachaUnitWepon() { return Start(SummonWeapons(), true); }

TaskHandle PlayUnitIntro(std::vector<RewardData> rewardDatas, bool isPortal, std::function<void()> callBack)
{
	return Start(IntroduceUnits(std::move(rewardDatas), isPortal), isPortal, std::move(callBack));
}

TaskHandle PlayUnitWeaponIntro(std::vector<RewardData> rewardDatas, bool isPortal)
{
	return Start(IntroduceWeapons(std::move(rewardDatas), isPortal), isPortal);
}

TaskHandle PlayBoxGacha(std::function<void()> callBack) { return Start(OpenBox(), false, std::move(callBack)); }

void PlayLobbyMusic()
{
	if (const LobbyUIManager* lobby = LobbyUIManager::Instance())
		SoundManager::Instance().PlayUIBgmByTID(lobby->GetCurrentBGMID());
}
