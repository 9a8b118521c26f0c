/*
 * Shows the reveal banner of a drawn unit or weapon and tells the caller when to go on. Both Show
 * methods pass through Open, which resets the shared parts, plays the clip and starts
 * ContinueAfter, and then fill in their own texts and pictures. ContinueAfter first keeps taps
 * out, then lets them in, and for copies goes on by itself. Tap and timer both end in
 * OnClick_TouchBG, which hands control back through the stored callback.
 */
#include "game/ui/summon/UIPortalEffectUnit.h"

#include "engine/animation/ClipPlayer.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/MaskTextureData.h"
#include "game/ui/summon/GachaDirectors.h"
#include "game/ui/summon/RarityUnits.h"

static constexpr float kUntouchableShare = 0.3f; // of the clip: the tap that ended the last banner must not end this one
static constexpr float kLingerSeconds = 3.5f;

static void ShowStars(const std::vector<Object*>& stars, eRarityType rarity)
{
	// The rarity's number is the number of stars: at 3, places 0 to 2 light up and the rest go
	// dark.
	for (size_t i = 0; i < stars.size(); i++)
		stars[i]->SetActive(i < static_cast<size_t>(rarity));
}

void UIPortalEffectUnit::ShowGachaEffect(const UnitRow& unit, bool bNew, std::function<void()> callBack)
{
	Open(*kGachaEffectRoot, "IN_L_PortalOpenUIAni", unit.Rarity, bNew, std::move(callBack));
	kUnitNameLabel->SetText(Text(unit.Name));
	kUnitLineLabel->SetText(FLocalizeString::Instance().GetText_Label(PodiumLine(unit).text));
	ShowStars(kUnitRareEffList, unit.Rarity);
	kUnitAttriSpr->SetSprite(GetUnitAttributeTypeSprName_Slot(static_cast<int>(unit.AttributeType)));
	kUnitAttriLabel->SetText(Text(EnumText(unit.AttributeType)));
	kUnitClassSpr->SetSprite(GetUnitClassTypeSprName(unit.ClassType));
	kUnitClassLabel->SetText(Text(EnumText(unit.ClassType)));
	ShowTexture(kUnitDispositionTex, Format("UI/UITexture/UnitDisPosition_{0}_Big.png", static_cast<int>(unit.Disposition)));
	kUnitDispositionLabel->SetText(Text(EnumText(unit.Disposition)));
	kNew_LeftObj->SetActive(bNew);
}

void UIPortalEffectUnit::ShowWeaponEffect(const UnitWeaponRow& weapon, bool bNew, std::function<void()> callBack)
{
	Open(*kWeaponEffectRoot, "IN_L_PortalWeaponOpenUIAni", weapon.Rarity, bNew, std::move(callBack));
	// The stage has built the model for a screen, and this is an overlay.
	ChangeLayer(kWeaponPrefabController->Owner(), eLayer::Overlay);
	// A weapon may have no owner in the unit table; the name is then left blank.
	const UnitRow* owner = GameInfo::Instance().GameTable->FindUnit(weapon.UnitID);
	ShowMasked(*kWeaponUnitTex, GetUnitIconTexture(owner), "Mask_Pause_Dia");
	kWeaponUnitNameLabel->SetText(owner ? Text(owner->Name) : "");
	kWeaponNameLabel->SetText(Text(weapon.Name));
	ShowStars(kWeaponRareEffList, weapon.Rarity);
	kWeapon_NewObj->SetActive(bNew);
}

// The stage must know its controller before it builds the model. The caller gets the handle of the
// building task.
TaskHandle UIPortalEffectUnit::CreateWeapon(const UnitWeaponRow& weapon)
{
	WeaponPrefabManager& stage = WeaponPrefabManager::Instance();
	stage.Init(*kWeaponPrefabController);
	return stage.InitWeaponPrefab(weapon);
}

void UIPortalEffectUnit::Open(
	Object& banner, std::string_view clip, eRarityType rarity, bool bNew, std::function<void()> callBack)
{
	_callBack = std::move(callBack);
	// Both banners share this widget, so all is switched off before the wanted one comes on. The
	// touch area stays off until ContinueAfter allows taps.
	for (Object* part : { kTouchBGBtn, kGachaEffectRoot, kWeaponEffectRoot })
		part->SetActive(false);
	for (Widget* tinted : kRarityTints)
	{
		Color color = GetRarityColor(rarity);
		// Only the hue comes from the rarity; each widget keeps its own transparency.
		color.a = tinted->Alpha();
		tinted->SetColor(color);
	}
	for (Label* label : kRareLabels)
		label->SetText(Text(EnumText(rarity)));
	kTapToGoOnObj->SetActive(bNew);
	SetActive(true);
	banner.SetActive(true);
	ClipPlayer& player = *banner.Find<ClipPlayer>();
	player.Play(clip);
	// Players tap at the shadow that comes before the rarer ones, to see the face.
	constexpr int kMostLooks = 3;
	// Uncommon and below give 1 look, two steps above it give 2, and three or more give 3. With
	// 0.3 for each look, a new face is closed to taps for 0.9 of the clip, which still leaves a
	// positive rest for the second wait.
	const int looks = bNew ? kMostLooks // and nobody wants to miss a new face by a tap meant for the last one
						   : std::clamp(static_cast<int>(rarity) - static_cast<int>(eRarityType::Rarity_Uncommon), 1, kMostLooks);
	_animCr.Start(ContinueAfter(player.Length(clip), kUntouchableShare * static_cast<float>(looks), bNew));
}

/// Whoever looks away misses no new face: only copies go on by themselves.
Task UIPortalEffectUnit::ContinueAfter(float clipLength, float untouchableShare, bool waitsForTap)
{
	co_await Seconds(clipLength * untouchableShare);
	kTouchBGBtn->SetActive(true);
	if (waitsForTap)
		co_return;
	// For a clip of 4 seconds and a share of 0.3, taps count after 1.2 seconds, and the banner
	// goes on by itself after 7.5.
	co_await Seconds(clipLength * (1 - untouchableShare) + kLingerSeconds);
	OnClick_TouchBG();
}

void UIPortalEffectUnit::OnClick_TouchBG()
{
	kTouchBGBtn->SetActive(false);
	// The member is emptied before the call, because the callback may open the next banner and
	// store a new one, which clearing afterwards would wipe out. It also makes a second tap do
	// nothing.
	if (const std::function<void()> callBack = std::exchange(_callBack, nullptr))
		callBack();
}

void UIPortalEffectUnit::Hide()
{
	// Otherwise the waiting task could still go on from a banner that nobody sees. The callback is
	// not run here.
	_animCr.Cancel();
	SetActive(false);
}
