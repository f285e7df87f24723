/*
 * Gives component classes their numeric ids and a default way to be copied. The position of a
 * class in one private array becomes its id, and both the lookup table and the component count are
 * derived from that array when the type is initialised. Subclasses report their own id and inherit
 * a shallow copy.
 */
using System.Collections.Frozen;

namespace KalnBattle;

/// <summary>Base of all components. A component class with collections overrides <see cref="Copy"/> to give its copy new ones.</summary>
public abstract class BaseComponent : IComponent
{
    /// <summary>
    /// The order is significant: EffectComponent gets id 0, BondComponent 1, and inserting or
    /// moving an entry renumbers those after it. The array must stay declared above the fields
    /// built from it, because static initialisers run in textual order and would otherwise find it
    /// null.
    /// </summary>
    private static readonly Type[] _classes =
    [
        typeof(EffectComponent),
        typeof(BondComponent),
        typeof(StatModifierComponent),
        typeof(StatOverrideComponent),
        typeof(MultiValueStatEntryComponent),
        typeof(MatchComponent),
        typeof(BoardComponent),
        typeof(ActivePlayersComponent),
        typeof(TurnComponent),
        typeof(PlayerComponent),
        typeof(EntityComponent),
        typeof(ParentComponent),
        typeof(ChildComponent),
        typeof(EffectsOwnedComponent),
        typeof(TriggeredAbilityComponent),
        typeof(TileComponent),
        typeof(PositionComponent),
        typeof(ConnectivityComponent),
        typeof(TileContentComponent),
        typeof(TileMovementComponent),
        typeof(UnitComponent),
        typeof(ArmorComponent),
        typeof(ShieldComponent),
        typeof(HealthComponent),
        typeof(OwnerComponent),
        typeof(AttackComponent),
        typeof(DefenseComponent),
        typeof(CritChanceComponent),
        typeof(CritDamageComponent),
        typeof(BlockChanceComponent),
        typeof(BlockDamageComponent),
        typeof(RangeComponent),
        typeof(MovementComponent),
        typeof(ActiveAbilityComponent),
        typeof(UnitFlagsComponent),
        typeof(UnitFootComponent),
        typeof(EvasionChanceComponent),
        typeof(ActiveAbilityModificationsComponent),
        typeof(AbilityStatModifierComponent),
        typeof(WeaponsComponent),
        typeof(FixedArmorComponent),
        typeof(ExtraHitsComponent),
        typeof(NumberOfMembersComponent),
        typeof(ExtraPierceMeleeComponent),
        typeof(ExtraPierceRangedComponent),
        typeof(ExtraHitsMeleeComponent),
        typeof(ExtraRangeComponent),
        typeof(ExtraMaxDamageComponent),
        typeof(MachineComponent),
        typeof(MachinePlatformComponent),
        typeof(EnhancementComponent),
        typeof(DraftingComponent),
    ];

    /// <summary>The id of each component class. An entity lists its components, and a match groups its entities, in this order.</summary>
    public static readonly FrozenDictionary<Type, ComponentId> ComponentIds =
        _classes.Select((type, index) => KeyValuePair.Create(type, (ComponentId)index)).ToFrozenDictionary();

    /// <summary>
    /// One more than the highest id, so an array of this length can be indexed by id.
    /// </summary>
    public static readonly int ComponentAmount = _classes.Length;

    /// <summary>
    /// Answered by the subclass without consulting ComponentIds, so a new class needs both an entry
    /// in the array and a matching answer here.
    /// </summary>
    public abstract ComponentId GetComponentId();

    /// <summary>
    /// The clone keeps the runtime class and runs no constructor. Fields are copied by value, so an
    /// object held in a field is shared with the source.
    /// </summary>
    public virtual IComponent Copy() => (IComponent)MemberwiseClone();
}
