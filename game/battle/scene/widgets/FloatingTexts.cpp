/*
 * Fills a pooled text, shows it over a figure for a while and gives it up again. A Show method
 * sets the labels and hands Begin the objects to switch on; Begin holds the unit and starts Live,
 * which waits, switches them on, waits again and calls Clear. Late frames meanwhile place the
 * widget over the point that Anchor finds for the held unit. A text counts as taken while Live
 * runs, also during its delay.
 */
#include "game/battle/scene/widgets/FloatingTexts.h"

#include "engine/render/Camera.h"
#include "engine/scene/Tween.h"
#include "game/base/Formats.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/UIBuffIcon.h"
#include "game/battle/scene/widgets/WidgetHost.h"
#include "game/rules/BattleRules.h"
#include "game/rules/Pictures.h"
#include "game/screens/UIAssets.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"

BattleUnit* FloatingText::Parent() const { return static_cast<BattleUnit*>(_parent.Get()); }

void FloatingText::ForceHide()
{
	// The timer goes first, or the old Live would wake later and clear a text that has since been
	// taken anew.
	_timer.Cancel();
	Clear();
}

void FloatingText::Begin(BattleUnit& parent, std::vector<Object*> shown, float delay)
{
	// The old parts must go off before `_shown` is overwritten, or a label of the earlier look
	// would stay lit.
	ForceHide();
	_parent = &parent;
	_shown = std::move(shown);
	// Places it now, so that it is not seen where the last unit stood.
	OnLateFrame();
	_timer.Start(Live(delay));
}

Task FloatingText::Live(float delay)
{
	if (delay > 0)
		co_await Seconds(delay);
	for (Object* part : _shown)
	{
		part->SetActive(true);
		RestartTweens(*part);
	}
	co_await Seconds(kDuration);
	Clear();
}

void FloatingText::Clear()
{
	for (Object* part : _shown)
		part->SetActive(false);
	_shown.clear();
	_parent = nullptr;
}

void FloatingText::OnLateFrame()
{
	if (const BattleUnit* parent = Parent())
		if (const std::optional<Vec3> point = Anchor(*parent))
			PlaceOverWorld(Owner(), *point);
}

UIDamageText::Look UIDamageText::LookOf(eBattleActionType type, int damage) const
{
	using enum eBattleActionType;
	if (type == WeakDamage)
		return { kWeakLb, kDmgName_WeakLb };
	if (type == StrongDamage)
		return { kStrongLb, kDmgName_Strong };
	if (type == CriticalDamage)
		return { kCriticalLb, kDmgName_CriticalLb };
	if (type == ShieldDamage || type == AllyProtectedShield || type == ReflectShieldDamage)
		return { kShieldLb };
	if (type == DmgBlock || type == DmgBlockAllyProtected || type == DamageEVD || type == AddDebuff_RES)
		return { kDmgEVD };
	// Recovery with a negative value falls through to the normal label: -5 looks like plain
	// damage, while 0 still counts as healing.
	return { type == Recovery && damage >= 0 ? kRecoveryLb : kNormalLb };
}

void UIDamageText::ShowDamage(BattleUnit& parent, int damage, eBattleActionType dmgTextType, const Vec2& scatter)
{
	const Look look = LookOf(dmgTextType, damage);
	const bool isWord = look.number == kDmgEVD;
	// A word resets the sum: after 120, an added 30 shows 150, but after a block it shows 30.
	_damage = isWord ? 0 : damage;
	_scatter = scatter;
	look.number->SetText(isWord ? Text(GetBattleActionStrID(dmgTextType)) : ToCount(damage, look.number == kRecoveryLb));
	std::vector shown{ &look.number->Owner() };
	if (look.word != nullptr)
	{
		look.word->SetText(Text(GetBattleActionStrID(dmgTextType)));
		shown.push_back(&look.word->Owner());
	}
	Begin(parent, std::move(shown));
}

void UIDamageText::ShowAddDamage(int damage, eBattleActionType dmgTextType)
{
	// Begin drops the held unit, so it is fetched before; the new start also gives the sum a full
	// duration.
	if (BattleUnit* parent = Parent())
		ShowDamage(*parent, _damage + damage, dmgTextType, Vec2(0));
}

std::optional<Vec3> UIDamageText::Anchor(const BattleUnit& parent) const
{
	const Camera* camera = Camera::FindMain(GetWorld());
	if (!parent.HitPosGo || camera == nullptr)
		return std::nullopt;
	// A scatter of (1, -1), a gap of 0.5 and a DamageTextPosY of 0.2 give (0.5, -0.7), which the
	// player's factor then scales on both axes.
	const BattleConfig& config = GameInfo::Instance().BattleConfig;
	const Vec2 offset = (_scatter * config.DamageTextRndGap - Vec2(0, config.DamageTextPosY)) *
		(parent.IsPlayer() ? config.DamageTextPlayerGap : 1.0f);
	// Sideways is the camera's: the action view looks along the world's x axis.
	return parent.HitPosGo->Position() + camera->Owner().Right() * offset.x + kUp * offset.y;
}

void UIBuffTextEffect::ShowBuffTextEffect(BattleUnit& parent, eBuffType buffType, float delay)
{
	// This goes first: it hides the icon and sets the name, whose printed width the icon needs. A
	// name 60 wide puts the icon at -34.
	ShowBuffTextEffect(parent, EnumText(buffType), delay);
	kBuffIconTex->SetTexture(LoadTexture(GetBuffIconTexture(buffType)));
	kBuffIconTex->Owner().SetLocalPosition({ -kBuffNameLb->PrintedSize().x / 2 - 4, 0, 0 });
	SetActive(kBuffIconTex, true);
}

void UIBuffTextEffect::ShowBuffTextEffect(BattleUnit& parent, std::string_view strID, float delay)
{
	SetActive(kBuffIconTex, false);
	kBuffNameLb->SetText(Text(strID));
	Begin(parent, { &kBuffNameLb->Owner() }, delay);
}

/// The next turn's camera may hide its ally, and the text would float over nobody.
void UIBuffTextEffect::OnLateFrame()
{
	// ForceHide lets go of the unit, so the base call then places nothing.
	if (const BattleUnit* parent = Parent(); parent != nullptr && parent->IsOnLayer(eLayer::HideUnit))
		ForceHide();
	FloatingText::OnLateFrame();
}

std::optional<Vec3> UIBuffTextEffect::Anchor(const BattleUnit& parent) const
{
	if (!parent.HpBarGo)
		return std::nullopt;
	return parent.HpBarGo->Position() + kUp * (parent.IsPlayer() ? 0.1f : 0.3f);
}

void UISkillTextEffect::ShowSkillTextEffect(BattleUnit& parent, std::string_view texName, std::string_view skillNameId)
{
	kSkillNameLb->SetText(Text(skillNameId));
	kSkillIconTex->SetTexture(LoadTexture(GetSkillIconTexture(texName)));
	Begin(parent, { &kSkillIconTex->Owner() });
}

std::optional<Vec3> UISkillTextEffect::Anchor(const BattleUnit& parent) const
{
	return parent.HpBarGo ? std::optional(parent.HpBarGo->Position()) : std::nullopt;
}
