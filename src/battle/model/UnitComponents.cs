/*
 * Holds the battle state of units, machines of war and their platforms, along with ownership,
 * squad size, turn flags and the tiles underfoot. BaseUnitComponent keeps the identity, traits and
 * attack statistics that units and machines have in common, and UnitComponent adds what was done
 * to the unit and how it moved. Battle code reports events through the Register and Add methods,
 * and the Reset methods start a new turn for the counters they cover; nothing here calls them by
 * itself. The Copy methods give a copy its own collections, so a new collection field has to be
 * added there as well.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>What one unit did to another one in the battle.</summary>
public sealed class ActionsOverUnitData
{
    /// <summary>Whether the latest action killed the other unit.</summary>
    public bool killedByUnit;

    /// <summary>
    /// Overwritten by each recorded action just like killedByUnit, so a later action without
    /// overkill sets it back to false.
    /// </summary>
    public bool overkilledByUnit;
    /// <summary>
    /// AddActionOverUnit books the same damage twice, once by damage type and once by profile type.
    /// The two health tables therefore add up to the same sum, and so do the two armor tables.
    /// Don't add a type table to a profile table.
    /// </summary>
    public OrderedDictionary<DamageType, int> healthDamageDealtByType = [];
    public OrderedDictionary<DamageType, int> armorDamageDealtByType = [];
    public OrderedDictionary<DamageProfileType, int> healthDamageDealtByProfileType = [];
    public OrderedDictionary<DamageProfileType, int> armorDamageDealtByProfileType = [];
    /// <summary>
    /// Health and armor damage together. A critical hit from an ability counts here and in
    /// damageDealtByCrits, so the two overlap.
    /// </summary>
    public int damageDealtByAbilities;
    public int damageDealtByCrits;
    public int hitsDealt;
    public int criticalHitsDealt;
    public int PowerDamaged;
    public int PowerRestored;
    public int PowerKilled;

    public ActionsOverUnitData Copy()
    {
        // MemberwiseClone copies the numbers and flags but would leave both objects sharing the
        // dictionaries, so each dictionary is replaced by a new one afterwards.
        var copy = (ActionsOverUnitData)MemberwiseClone();
        copy.healthDamageDealtByType = new(healthDamageDealtByType);
        copy.armorDamageDealtByType = new(armorDamageDealtByType);
        copy.healthDamageDealtByProfileType = new(healthDamageDealtByProfileType);
        copy.armorDamageDealtByProfileType = new(armorDamageDealtByProfileType);
        return copy;
    }
}

/// <summary>The state that units and machines share: who they are and what they did.</summary>
public abstract class BaseUnitComponent : BaseComponent
{
    public string Id = "";

    /// <summary>The id under which quests and statistics count the unit.</summary>
    public string QuestUnitId = "";

    public string VisualId = "";
    public int Power;
    public string Faction = "";

    /// <summary>The configured traits. Ask for a trait with <see cref="HasTrait"/>.</summary>
    public OrderedSet<UnitTrait> Traits = [];

    /// <summary>
    /// HasTrait treats these like configured traits. Because they are kept apart, removing one
    /// leaves a configured trait of the same kind in place.
    /// </summary>
    public OrderedSet<UnitTrait> TemporaryTraits = [];
    /// <summary>
    /// Wins over both other sets: a trait listed here is off even when it is configured and
    /// temporary as well.
    /// </summary>
    public OrderedSet<UnitTrait> DisabledTraits = [];
    public int StartedTurns;
    public int FinishedTurns;
    /// <summary>
    /// Keyed by the other unit. Entries appear on first use, so a missing key means that nothing
    /// was recorded for that unit.
    /// </summary>
    public OrderedDictionary<EntityId, ActionsOverUnitData> ActionsOverUnitsByEntityId = [];
    public UnitClass Class;
    public UnitAffinity Affinity;
    public int TotalMechanicRepairActions;
    public int TotalAttacksMade;
    public int TotalTurnsWithAttacksMade;
    public int UnitsKilledByRangedAttacks;
    public int TotalUnitsMadeFlee;
    public int TotalUnitsMadeFleeByRangedAttacks;
    public int TotalUnitsKilled;
    public int TotalDamageDealt;
    public int UnitsDefeatedInMelee;
    public int UnitsDefeatedInRange;
    /// <summary>
    /// ResetUnitsAttackedThisTurn leaves this alone, so it can name a target from an earlier turn.
    /// </summary>
    public EntityId LastAttackedUnit;

    /// <summary>One entry for each attack of this turn, repeated targets included.</summary>
    public List<EntityId> UnitsAttackedThisTurn = [];

    /// <summary>How often the computer player has computed an action for the unit this turn.</summary>
    [JsonIgnore] public int NumAICalculationsThisTurn;

    public int NumCritHitsMadeThisTurn;
    public int TotalAttacksMadeThisTurn;
    public DamageType DamageType;
    public OrderedSet<UnitBonus> Bonus = [];

    public int Level { get; set; }

    public bool HasTrait(UnitTrait trait) =>
        (Traits.Contains(trait) || TemporaryTraits.Contains(trait)) && !DisabledTraits.Contains(trait);

    /// <summary>
    /// Returns the stored record itself, so changes to it count. Asking for an unknown unit adds an
    /// empty record; use ActionsOverUnitsByEntityId directly for a query that must not change
    /// anything.
    /// </summary>
    public ActionsOverUnitData GetOrCreateAndAddActionsOverUnitData(EntityId entityId)
    {
        if (!ActionsOverUnitsByEntityId.TryGetValue(entityId, out var data))
            ActionsOverUnitsByEntityId.Add(entityId, data = new());
        return data;
    }

    public EntityId GetLastUnitAttacked() => LastAttackedUnit;

    /// <summary>The live list, not a copy.</summary>
    public List<EntityId> GetUnitsAttackedThisTurn() => UnitsAttackedThisTurn;

    public void ResetUnitsAttackedThisTurn()
    {
        // The list is emptied in place, so code that still holds it from GetUnitsAttackedThisTurn
        // sees it become empty. The battle-wide totals are kept.
        UnitsAttackedThisTurn.Clear();
        NumCritHitsMadeThisTurn = 0;
        TotalAttacksMadeThisTurn = 0;
    }

    public void RegisterAttackMade(IEntity target, int totalCrits)
    {
        LastAttackedUnit = target.Id;
        // This has to run before the target is added, because an empty list is the sign of the
        // turn's first attack. Three attacks in one turn raise TotalAttacksMade by 3 but this
        // counter by 1, provided ResetUnitsAttackedThisTurn ran since the previous turn.
        if (UnitsAttackedThisTurn.Count == 0) TotalTurnsWithAttacksMade++;
        UnitsAttackedThisTurn.Add(target.Id);
        TotalAttacksMade++;
        NumCritHitsMadeThisTurn += totalCrits;
        TotalAttacksMadeThisTurn++;
    }

    /// <summary>
    /// Adds one action to the record kept for the other unit. Totals on the component, such as
    /// TotalDamageDealt and TotalUnitsKilled, are not touched here and have to be updated by the
    /// caller.
    /// </summary>
    public void AddActionOverUnit(
        EntityId entityId, bool killed, DamageType damageType, DamageProfileType damageProfileType, bool isFromAbility,
        bool isCritical, int healthDamageDealt, int armorDamageDealt, int powerDamaged, int powerKilled, bool overkilled)
    {
        var data = GetOrCreateAndAddActionsOverUnitData(entityId);
        data.killedByUnit = killed;
        data.overkilledByUnit = overkilled;
        // For a critical ability action with 30 health and 10 armor damage this is 40. The 40 goes
        // to damageDealtByAbilities and to damageDealtByCrits, while the tables receive 30 and 10
        // separately.
        var damageDealt = healthDamageDealt + armorDamageDealt;
        if (isFromAbility) data.damageDealtByAbilities += damageDealt;
        // Amounts of zero or less are skipped, so no damage type gets an entry without real
        // damage.
        if (healthDamageDealt > 0)
        {
            Count(data.healthDamageDealtByType, damageType, healthDamageDealt);
            Count(data.healthDamageDealtByProfileType, damageProfileType, healthDamageDealt);
        }
        if (armorDamageDealt > 0)
        {
            Count(data.armorDamageDealtByType, damageType, armorDamageDealt);
            Count(data.armorDamageDealtByProfileType, damageProfileType, armorDamageDealt);
        }
        // Health and armor damage from one action make a single hit. An action without damage is
        // no hit, and isCritical is then ignored too.
        if (armorDamageDealt > 0 || healthDamageDealt > 0)
        {
            data.hitsDealt++;
            if (isCritical)
            {
                data.criticalHitsDealt++;
                data.damageDealtByCrits += damageDealt;
            }
        }
        if (powerDamaged > 0) data.PowerDamaged += powerDamaged;
        if (powerKilled > 0) data.PowerKilled += powerKilled;
    }

    public void AddActionOverUnit_Healed(EntityId entityId, int powerHealed)
    {
        // The amount is tested first, so a heal that restores nothing leaves no empty record
        // behind.
        if (powerHealed > 0) GetOrCreateAndAddActionsOverUnitData(entityId).PowerRestored += powerHealed;
    }

    public void RegisterDefeatedUnit(bool inMelee)
    {
        if (inMelee) UnitsDefeatedInMelee++;
        else UnitsDefeatedInRange++;
    }

    public override IComponent Copy()
    {
        // The collections that both kinds of unit share are replaced here. UnitComponent.Copy
        // builds on this method, and MachineComponent relies on it without an override of its own.
        var copy = (BaseUnitComponent)base.Copy();
        copy.Traits = new(Traits);
        copy.TemporaryTraits = new(TemporaryTraits);
        copy.DisabledTraits = new(DisabledTraits);
        copy.Bonus = new(Bonus);
        copy.ActionsOverUnitsByEntityId = [];
        // The records are mutable, so a new dictionary alone is not enough: without data.Copy() an
        // action recorded on the copy would also show up in the source.
        foreach (var (entityId, data) in ActionsOverUnitsByEntityId)
            copy.ActionsOverUnitsByEntityId.Add(entityId, data.Copy());
        copy.UnitsAttackedThisTurn = [.. UnitsAttackedThisTurn];
        return copy;
    }

    protected static void Count<TKey>(OrderedDictionary<TKey, int> counts, TKey key, int amount) where TKey : notnull
    {
        // A missing key leaves count at 0, so the assignment below both creates and updates
        // entries: adding 5 and then 3 stores 5 and then 8.
        counts.TryGetValue(key, out var count);
        counts[key] = count + amount;
    }
}

/// <summary>How a unit was defeated, or made to flee.</summary>
public sealed class DefeatCircumstanceData
{
    /// <summary>The unit that caused the defeat or the flight.</summary>
    public EntityId Unit;

    public DamageProfileType? DamageProfile;
    public int AttackerElevation;
    public int DefeatedUnitElevation;

    /// <summary>
    /// Copies field by field, so a collection added to this class would need a copy of its own
    /// here.
    /// </summary>
    public DefeatCircumstanceData Copy() => (DefeatCircumstanceData)MemberwiseClone();
}

/// <summary>A revival that waits to happen.</summary>
public record struct PendingRevive
{
    public int Health;
    public UnitPosition? Position;
    public EntityId? TriggeringCaster;
    public AbilityOrEffect? TriggeringAbilityOrEffect;
}

/// <summary>
/// Adds to the shared state what only a unit on the board has: its feet, the hits and effects it
/// received, its movement and the circumstances of its defeat. The per-turn counters have separate
/// reset methods, so starting a turn takes several calls, including the inherited
/// ResetUnitsAttackedThisTurn.
/// </summary>
public sealed class UnitComponent : BaseUnitComponent
{
    /// <summary>
    /// Resolved once for the type and returned by GetComponentId for each instance.
    /// </summary>
    public static readonly ComponentId ComponentId = ComponentIds[typeof(UnitComponent)];

    /// <summary>One entity for each tile that the unit stands on, the main one first.</summary>
    public OrderedSet<EntityId> Feet { get; private set; } = [];

    public int Group;
    public bool IsCompletedForWave;
    public bool IsBoss;
    public SpawnSource SpawnSource;
    public DamageSource? DeathReason;
    public bool KilledByMelee;
    public bool KilledThisTurn;

    /// <summary>Damage that is still to be applied.</summary>
    public List<LeftOverDamage> LeftOverDamage = [];

    public AttackHit? PendingHit;
    public PendingRevive? PendingRevive;
    public int PendingBonusHits;
    public int LastHitDamageTaken;
    public int LastHitDamageTakenThisTurn;
    public int LastHitDamageTakenLastTurn;
    public int LastAttackDamageMade;
    public int TilesMovedThisTurn;
    public int TilesMovedLastTurn;
    public int TotalNumAttacksReceived;
    public int NumAttacksReceivedThisTurn;
    public int NumCritAttacksReceivedThisTurn;
    /// <summary>
    /// Counts how often each kind of damage was received, not how much: two hits of one kind give
    /// 2. The presence of a key already tells that the unit took such damage this turn.
    /// </summary>
    public OrderedDictionary<DamageProfileType, int> ReceiveDamageTypeThisTurn = [];
    public int NumBlocksMadeThisTurn;
    public OrderedSet<EntityId> PositiveUnitEffects = [];
    public OrderedSet<EntityId> NegativeUnitEffects = [];
    public int TotalHealed;
    public int TimesRepaired;
    public int TotalArmorRepaired;
    public int TotalTilesMoved;
    public int TotalHealthDamageReceived;
    public int TotalBlocksMade;

    /// <summary>-1 while the unit has not been defeated.</summary>
    public int DefeatedTurnNumber = -1;

    public List<DefeatCircumstanceData> DeathCircumstances = [];
    public List<DefeatCircumstanceData> FleeCircumstances = [];
    public int LootMultiplierPct;
    public EntityId LastRoundStartTileId;
    public EntityId CurrentRoundStartTileId;
    public List<EntityId> ChargedEntities = [];
    public Edge? CurrentRotation;
    public int CollectedDamageScore;

    /// <summary>The share of the unit's health for which <see cref="CollectedDamageScore"/> was given.</summary>
    public Fix64 CollectedDamageShare;

    public override ComponentId GetComponentId() => ComponentId;

    /// <summary>Walks the feet in order without allocating.</summary>
    public List<EntityId>.Enumerator GetFeetEnumerator() => Feet.GetEnumerator();

    /// <summary>
    /// The order of the calls matters, because the first foot counts as the main one. When the unit
    /// moves, call ClearFeet and then add the main foot before the others.
    /// </summary>
    public void AddFoot(EntityId foot) => Feet.Add(foot);
    public void ClearFeet() => Feet.Clear();

    public int AttacksReceivedThisTurn() => NumAttacksReceivedThisTurn;
    public int CritAttacksReceivedThisTurn() => NumCritAttacksReceivedThisTurn;

    public void RegisterBlockMade()
    {
        NumBlocksMadeThisTurn++;
        TotalBlocksMade++;
    }

    public void ResetBlocksMadeThisTurn() => NumBlocksMadeThisTurn = 0;

    public void ResetTilesMovedThisTurn()
    {
        // The value has to be saved before it is cleared; the other way round, last turn would
        // always be 0. For the same reason a second call in the same turn, with no movement in
        // between, wipes the value for last turn.
        TilesMovedLastTurn = TilesMovedThisTurn;
        TilesMovedThisTurn = 0;
    }

    /// <summary>Counts one attack, and one critical attack however many critical hits it held.</summary>
    public void RegisterAttackReceived(int totalCrits)
    {
        TotalNumAttacksReceived++;
        NumAttacksReceivedThisTurn++;
        if (totalCrits > 0) NumCritAttacksReceivedThisTurn++;
    }

    public void ResetAttacksReceivedThisTurn() => NumAttacksReceivedThisTurn = 0;

    /// <summary>
    /// Call this once for each hit, as it adds 1 whatever the amount of damage.
    /// </summary>
    public void RegisterReceivedDamage(DamageProfileType damageProfileType) =>
        Count(ReceiveDamageTypeThisTurn, damageProfileType, 1);

    public void ResetReceivedDamageThisTurn() => ReceiveDamageTypeThisTurn.Clear();

    public override IComponent Copy()
    {
        // The base call has already separated the inherited collections, so only those declared in
        // this class follow.
        var copy = (UnitComponent)base.Copy();
        copy.Feet = new(Feet);
        copy.PositiveUnitEffects = new(PositiveUnitEffects);
        copy.NegativeUnitEffects = new(NegativeUnitEffects);
        copy.ReceiveDamageTypeThisTurn = new(ReceiveDamageTypeThisTurn);
        // The circumstance records are mutable classes, so each one is copied along with its list.
        copy.DeathCircumstances = DeathCircumstances.ConvertAll(data => data.Copy());
        copy.FleeCircumstances = FleeCircumstances.ConvertAll(data => data.Copy());
        copy.LeftOverDamage = [.. LeftOverDamage];
        copy.ChargedEntities = [.. ChargedEntities];
        return copy;
    }

    public override string ToString() =>
        $"[Unit Affinity:{Affinity} Class:{Class} DamageType:{DamageType} IsBoss:{IsBoss} Traits:{string.Join(',', Traits)} " +
        $"NegativeUnitEffects:{string.Join(',', NegativeUnitEffects)} PositiveUnitEffects:{string.Join(',', PositiveUnitEffects)}]";
}

/// <summary>A machine of war. It stands beside the board and has no <see cref="UnitComponent"/>.</summary>
public sealed class MachineComponent : BaseUnitComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(MachineComponent)];

    public MachineOfWarPosition Position;

    public override ComponentId GetComponentId() => ComponentId;
}

public sealed class MachinePlatformComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(MachinePlatformComponent)];

    public MachineOfWarPosition Position;
    public EntityId? MachineId;

    public override ComponentId GetComponentId() => ComponentId;
}

/// <summary>The player that an entity belongs to. Another one may take it over for a while.</summary>
public sealed class OwnerComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(OwnerComponent)];

    public EntityId PlayerEntityId;
    /// <summary>
    /// NO_ENTITY means that no takeover is in force. PlayerEntityId keeps the original owner
    /// meanwhile, so ending a takeover only needs this mark put back.
    /// </summary>
    private EntityId _overridePlayerEntityId;

    public EntityId OriginalPlayerEntityId => PlayerEntityId;
    /// <summary>
    /// Use this for who controls the entity now, and OriginalPlayerEntityId for who it belongs to
    /// when a takeover must not matter.
    /// </summary>
    public EntityId CurrentPlayerEntityId => IsOverridden() ? _overridePlayerEntityId : PlayerEntityId;

    public override ComponentId GetComponentId() => ComponentId;

    public bool IsOverridden() => _overridePlayerEntityId != EntityId.NO_ENTITY;
    /// <summary>
    /// A second takeover replaces the first, and no stack is kept, so a reset goes straight back to
    /// the original owner. Passing NO_ENTITY has the same effect as ResetToOriginal.
    /// </summary>
    public void Override(EntityId playerEntityId) => _overridePlayerEntityId = playerEntityId;
    public void ResetToOriginal() => _overridePlayerEntityId = EntityId.NO_ENTITY;

    /// <summary>
    /// Prints the original owner even during a takeover.
    /// </summary>
    public override string ToString() => $"[Owner PlayerId:{PlayerEntityId}]";
}

/// <summary>The members of a squad.</summary>
public sealed class NumberOfMembersComponent : FillUpStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(NumberOfMembersComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[NumberOfMembers Initial:{InitialValue} Remaining :{RemainingValue}]";
}

/// <summary>Tells which flags were present and have been removed.</summary>
public record struct RemoveTunFlagsResult
{
    public bool Teleported;
    public bool NoActionAvailable;
    public bool ActiveAbilityUsed;
    public bool TurnFinished;
    public bool Moved;
    public bool ArrivedAtFinalTile;
}

/// <summary>
/// Stores the turn flags twice, as a list that keeps their order and as bits for quick lookup. The
/// two must hold the same flags at all times, so change them only through Add and Remove.
/// </summary>
public sealed class UnitFlagsComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(UnitFlagsComponent)];

    private List<UnitFlag> _flags = [];

    // The same flags as bits, for speed: rules ask for flags very often.
    private uint _mask;

    /// <summary>The flags, in the order in which they were added.</summary>
    public IReadOnlyList<UnitFlag> Flags => _flags;

    public override ComponentId GetComponentId() => ComponentId;

    public bool Has(UnitFlag flag) => (_mask & Bit(flag)) != 0;

    /// <returns>Whether the flag was added, false when it was there already.</returns>
    public bool Add(UnitFlag flag)
    {
        // Leaving early keeps duplicates out of the list. Remove depends on this, since it takes
        // out just one occurrence while clearing the bit.
        if (Has(flag)) return false;
        _mask |= Bit(flag);
        _flags.Add(flag);
        return true;
    }

    /// <returns>Whether the flag was there before.</returns>
    public bool Remove(UnitFlag flag)
    {
        if (!Has(flag)) return false;
        _mask &= ~Bit(flag);
        _flags.Remove(flag);
        return true;
    }

    public RemoveTunFlagsResult RemoveTurnFlags(bool removeNoActionAvailable, bool removeMoved)
    {
        // ActiveAbilityUsed and TurnFinished are removed on each call, the others only on request.
        // A false in the result therefore means either that the flag was not set or that its
        // removal was not asked for.
        var removed = new RemoveTunFlagsResult();
        if (removeMoved)
        {
            removed.Moved = Remove(UnitFlag.Moved);
            removed.Teleported = Remove(UnitFlag.Teleported);
            removed.ArrivedAtFinalTile = Remove(UnitFlag.ArrivedAtFinalTile);
        }
        if (removeNoActionAvailable) removed.NoActionAvailable = Remove(UnitFlag.NoActionAvailable);
        removed.ActiveAbilityUsed = Remove(UnitFlag.ActiveAbilityUsed);
        removed.TurnFinished = Remove(UnitFlag.TurnFinished);
        return removed;
    }

    public bool TurnEnded() => Has(UnitFlag.TurnFinished);

    /// <summary>
    /// Does not go through base.Copy but builds a new component, so a field added to this class
    /// must be listed here. The mask is copied with the list to keep both in step.
    /// </summary>
    public override IComponent Copy() => new UnitFlagsComponent { _flags = [.. _flags], _mask = _mask };

    public override string ToString() => $"[UnitFlags:{string.Join(", ", _flags)}]";

    /// <summary>
    /// A flag with value 3 gives 8. The mask has 32 bits and the shift uses only the lowest five
    /// bits of the count, so flag values must stay within 0 to 31; a value of 32 would share the
    /// bit of 0.
    /// </summary>
    private static uint Bit(UnitFlag flag) => 1u << (int)flag;
}

/// <summary>One of the tiles that a unit stands on.</summary>
public sealed class UnitFootComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(UnitFootComponent)];

    public EntityId UnitId;
    public EntityId TileId;

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[UnitFoot UnitId:{UnitId}] TileId:{TileId}]";
}
