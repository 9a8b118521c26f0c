// Components of cut-scenes in which a weapon, card or gem is changed or awakened. They hold its sockets, and clear them.

#include "engine/scene/Object.h"
#include "game/characters/model/AttachObject.h"

// A pair of hands of one figure; either socket may be unset.
struct ItemGO
{
	FIELDS(ItemGO, m_SocketR, m_SocketL)

	Ref<Object> m_SocketR;
	Ref<Object> m_SocketL;
};

static void DestroyWeaponsIn(const std::vector<ItemGO>& sockets)
{
	// Walks a copy of the children, because destroying one changes the socket's own list. An unset
	// socket counts as empty, and children that are no AttachObject stay.
	for (const ItemGO& hands : sockets)
		for (const Ref<Object>& socket : { hands.m_SocketR, hands.m_SocketL })
			for (Object* child : socket ? std::vector(socket->Children()) : std::vector<Object*>())
				if (child->Find<AttachObject>() != nullptr)
					child->DestroyNow();
}

static void Hide(Object* object)
{
	if (object != nullptr)
		object->SetActive(false);
}

// Weapons are destroyed, whereas the card sockets are only hidden and keep what is in them.
class ItemChangeDirector : public Component
{
	FIELDS(ItemChangeDirector, m_beforeCharSockets, m_afterCharSockets, m_beforeCardSockets, m_afterCardSockets)
	OPERATIONS(ItemChangeDirector, Eraser)

	void Eraser()
	{
		DestroyWeaponsIn(m_beforeCharSockets);
		DestroyWeaponsIn(m_afterCharSockets);
		Hide(m_beforeCardSockets.Get());
		Hide(m_afterCardSockets.Get());
	}

	std::vector<ItemGO> m_beforeCharSockets;
	std::vector<ItemGO> m_afterCharSockets;
	Ref<Object> m_beforeCardSockets;
	Ref<Object> m_afterCardSockets;
};

// Clears up after an awakening, through the operation that its timeline or buttons can call.
class ItemWakeUpDirector : public Component
{
	FIELDS(ItemWakeUpDirector, kWeaponSockets, kCardSockets, kGemSockets)
	OPERATIONS(ItemWakeUpDirector, DestroyItem)

	void DestroyItem()
	{
		DestroyWeaponsIn(kWeaponSockets);
		// The parent is hidden, so whatever lies beside the socket goes with it. An unset socket
		// gives null, which Hide passes over.
		for (const Optional<Object>& socket : { kCardSockets, kGemSockets })
			Hide(socket ? socket->Parent() : nullptr);
	}

	std::vector<ItemGO> kWeaponSockets;
	Optional<Object> kCardSockets;
	Optional<Object> kGemSockets;
};
