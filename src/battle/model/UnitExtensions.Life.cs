using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnBattle;

public static partial class UnitExtensions
{
    /// <summary>Whether the unit is alive, or for a tile or foot the unit there. A machine always counts as alive, even when destroyed.</summary>
    public static bool IsAlive(this IEntity? entity, IMatchState state)
    {
        if (entity.GetUnit(state) is not { } unit) return entity.IsMachine();
        var flags = unit.GetComponent<UnitFlagsComponent>();
        // The flag is set, and the pool left, at different moments of a death; either ends the unit's life.
        if (flags.Has(UnitFlag.Dead) || !state.IsInPool(unit, EntityPool.AliveUnits)) return false;
        return flags.Has(UnitFlag.PreventDeath) || unit.GetComponent<HealthComponent>().IsAlive();
    }

    public static bool IsDead(this IEntity? unit, IMatchState state) => !unit.IsAlive(state);
    public static bool IsDefeated(this IEntity unit, IMatchState state) => !unit.IsAlive(state) || unit.HasFled();
    public static bool HasFled(this IEntity unit) => unit.HasFlag(UnitFlag.Fled);

    /// <summary>Whether the unit has health left and has not fled. Unlike <see cref="IsAlive"/> it looks at the health alone.</summary>
    public static bool IsAliveAndNotFled([NotNullWhen(true)] this IEntity? unit) =>
        unit != null && !(unit.TryGetComponent(out HealthComponent? health) && health.IsDead()) && !unit.HasFled();

    public static bool IsTargetable(this IEntity unit) => !unit.HasFlag(UnitFlag.Untargetable);
    public static bool IsDowned(this IEntity actor) => actor.HasFlag(UnitFlag.Downed);
    public static bool IsDamagedMachine(this IEntity machine) => machine.IsMachine() && machine.HasFlag(UnitFlag.DamagedMachine);
    public static bool IsDestroyedMachine(this IEntity machine) => machine.IsMachine() && machine.HasFlag(UnitFlag.Dead);

    /// <summary>False for any entity but a unit or a machine.</summary>
    public static bool HasFlag(this IEntity? unit, UnitFlag flag) =>
        unit != null && unit.TryGetComponent(out UnitFlagsComponent? flags) && flags.Has(flag);

    public static bool DidMove(this IEntity unit) => unit.IsUnit() && unit.HasFlag(UnitFlag.Moved);
    public static bool DidFinishMoving(this IEntity unit) => unit.IsUnit() && unit.HasFlag(UnitFlag.ArrivedAtFinalTile);
    public static bool DidAttack(this IEntity unit) => unit.IsUnit() && unit.HasFlag(UnitFlag.ActiveAbilityUsed);
    public static bool DidFinishMoveDidntAttack(this IEntity unit) => unit.DidFinishMoving() && !unit.DidAttack();
    public static bool DidntFinishMoveDidntAttack(this IEntity unit) => !unit.DidFinishMoving() && !unit.DidAttack();
    public static bool HasActionLeft(this IEntity unit) => unit.IsActor() && !unit.HasFlag(UnitFlag.NoActionAvailable);

    public static bool CanMove(this IEntity unit) =>
        unit.IsUnit() && !unit.HasTrait(UnitTrait.Stationary) &&
        unit.TryGetComponent(out MovementComponent? movement) && movement.IsAllowedToMove();

    /// <summary>Always true: all entities hear events, and <see cref="IsTriggersDisabled"/> tells which must not react.</summary>
    public static bool CanGetTriggers(this IEntity _) => true;

    public static bool IsTriggersDisabled(this IEntity unit) => unit.HasFlag(UnitFlag.DisableTriggers);

    public static bool IsTeleporting(this IEntity unit, IMatchState state) =>
        unit.HasEffect(state, EffectType.TeleportStrike_Moving, onlyActive: false) ||
        unit.HasEffect(state, EffectType.TeleportStrike_TeleportingIn, onlyActive: false) ||
        unit.HasEffect(state, EffectType.FearOfTheUnseen_Moving, onlyActive: false) ||
        unit.HasEffect(state, EffectType.FearOfTheUnseen_TeleportingIn, onlyActive: false);

    /// <returns>Whether the unit had not moved before.</returns>
    public static bool SetMovedFlag(this IEntity unit, IMatchState state)
    {
        var flags = unit.GetComponent<UnitFlagsComponent>();
        if (!flags.Add(UnitFlag.Moved)) return false;
        if (unit.IsTeleporting(state)) flags.Add(UnitFlag.Teleported);
        return true;
    }

    public static int GetTurnsFinished(this IEntity unit) => unit.GetBaseUnitComponent()?.FinishedTurns ?? 0;

    public static bool HasTrait(this IEntity? unit, UnitTrait trait) => unit?.GetBaseUnitComponent()?.HasTrait(trait) == true;

    /// <summary>The unit's configured traits, disabled ones included; null for other entities.</summary>
    public static OrderedSet<UnitTrait>? GetTraits(this IEntity? unit) =>
        unit != null && unit.TryGetComponent(out UnitComponent? component) ? component.Traits : null;

    /// <summary>Whether other units may step onto the unit's tile.</summary>
    public static bool IsSteppable(this IEntity unit) => unit.HasTrait(UnitTrait.Steppable);

    public static bool IsMechanical(this IEntity unit) =>
        unit.HasTrait(UnitTrait.Mechanical) || unit.HasTrait(UnitTrait.MendingMetal) || unit.HasTrait(UnitTrait.Vehicle);

    /// <summary>Whether this kind of healing works on the unit. Unlike <see cref="IsMechanical"/>, only the trait Mechanical counts.</summary>
    public static bool IsAffectedByHealType(this IEntity unit, HealType healType) =>
        healType == HealType.Any || unit.HasTrait(UnitTrait.Mechanical) == (healType == HealType.Mechanical);

    /// <summary>Whether the unit can be displaced. Displacements lead to a single tile, so units that cover several stay in place.</summary>
    public static bool IsDisplaceable(this IEntity unit) =>
        unit.IsUnit() && !unit.HasTrait(UnitTrait.Immovable) && !unit.HasTrait(UnitTrait.Hulking) && !unit.HasTrait(UnitTrait.BigTarget) && !unit.IsMultiTileUnitNoTypeCheck();

    /// <summary>Whether the unit moves over all obstacles.</summary>
    public static bool IsLikeFlying(this IEntity unit) => unit.HasTrait(UnitTrait.Flying) || unit.HasTrait(UnitTrait.Burrow);

    public static bool IsBoss(this IEntity unit) => unit.TryGetComponent(out UnitComponent? component) && component.IsBoss;

    /// <summary>Whether the unit is an object that harms nobody.</summary>
    public static bool IsIrrelevantObject(this IEntity unit) =>
        unit.TryGetComponent(out UnitComponent? component) &&
        (component.HasTrait(UnitTrait.Steppable) ||
         component.HasTrait(UnitTrait.Object) && unit.GetStat(StatType.Attack, StatPart.Current) < 1);

    public static bool HasFaction(this IEntity unit, UnitFaction faction) => unit.HasFaction(faction.ToString());
    public static bool HasFaction(this IEntity unit, string? factionId) => unit.IsUnit() && unit.GetFaction() == factionId;

    public static string? GetFaction(this IEntity unit) => unit.TryGetComponent(out UnitComponent? component) ? component.Faction : null;

    public static UnitAffinity GetAffinity(this IEntity unit) =>
        unit.TryGetComponent(out UnitComponent? component) ? component.Affinity : UnitAffinity.None;

    public static bool HasAffinity(this IEntity unit, UnitAffinity affinity) => unit.GetAffinity() == affinity;

    public static bool ColorWeaknessApplies(this IEntity defender, IEntity attacker) =>
        attacker.IsUnit() && defender.HasTrait(UnitTrait.ColorWeakness) &&
        StaticBattleRules.Affinity.IsOpposing(attacker.GetAffinity(), defender.GetAffinity());
}
