/*
 * Binds individual normal attack abilities to the playbooks that score them. The plain classes
 * just hand an ability type to a shared base, which predicts one hit on the target and refuses
 * explosive units. Four classes further down change part of that: one predicts a hit on each unit
 * struck, one doubles the custom utility, one starts from ComparablePlaybook instead, and one
 * ranks targets by health. The last keeps a maximum between calls, so ResetCaches has to run
 * before a new search.
 */
using KalnCore;

namespace KalnBattle.AI;

// The normal attacks of the current roster.

public sealed class Brem_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.Brem_NormalAttack);

public sealed class RK36SniperDroneSquadAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.RK36SniperDroneSquadAttack);

public sealed class OptimizedGait_NormalAttackAbilityPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.OptimizedGait_NormalAttack);

public sealed class RighteousRepugnance_NormalAttackPlaybook()
    : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.RighteousRepugnance_NormalAttack);

public sealed class TovrenHalsk_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.TovrenHalsk_NormalAttack);

public sealed class ElectroShock_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.ElectroShock_NormalAttack);

public sealed class FeederTendrils_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.FeederTendrils_NormalAttack);

public sealed class FloatingDeath_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.FloatingDeath_NormalAttack);

public sealed class Shotsquall_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.Shotsquall_NormalAttack);

public sealed class TemplarInitiateNormalAttackPlaybook()
    : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.TemplarInitiateNormalAttack);

public sealed class BlisteringAssault_NormalAttackPlaybook()
    : ABrem_NormalAttackPlaybook<BlisteringAssault_NormalAttackAbility>(ActiveAbilityType.BlisteringAssault_NormalAttack);

public sealed class Phantyx_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.Phantyx_NormalAttack);

// Those of the earlier roster.

public sealed class AirshipStrike_AttackPlaybook() : NormalAttackPlaybook<AirshipStrike_AttackAbility>(ActiveAbilityType.AirshipStrike_Attack);

public sealed class DevourAttackPlaybook() : NormalAttackPlaybook<DevourAttackAbility>(ActiveAbilityType.DevourAttack);

public sealed class ShadeAttack_AttackPlaybook() : NormalAttackPlaybook<ShadeAttack_AttackAbility>(ActiveAbilityType.ShadeAttack_Attack);

// And more particular ones.

/// <summary>Counts all whom the attack strikes.</summary>
public sealed class AncientFury_NormalAttackAbilityPlaybook()
    : ABrem_NormalAttackPlaybook<AncientFury_NormalAttackAbility>(ActiveAbilityType.AncientFury_NormalAttack)
{
    /// <summary>
    /// Replaces the single event of the base with one event per unit struck, so the predicted total
    /// grows with the number of units. If the selector finds nobody, the list is empty.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // The caster's tiles come from the position under consideration, not from where it stands
        // now, while the target's tiles come from the current state. Mixing these up would select
        // the wrong units for a planned move.
        var context = new AbilityEntities(
            caster: caster, target: target, targetTiles: target.GetTiles(State), casterTiles: casterPosition.Tiles, currentAbilityOrEffect: ActiveAbilityType);
        // Selecting unique units keeps one that occupies several struck tiles from being counted
        // more than once.
        return Ability.GetTargets().SelectUniqueUnits(context)
            .ConvertAll(unit => new ProbableDamageEvent(unit, Query.GetNormalAttackPrediction(caster, unit, casterPosition)));
    }
}

/// <summary>The push makes the attack worth more. Explosives are pushed as well.</summary>
public sealed class DevoutPushPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.DevoutPush)
{
    /// <summary>
    /// Returning true without calling the base drops the explosive check and also the inherited
    /// check on the attack's utility.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) => true;

    /// <summary>
    /// The base returns one, so the result is 2. Building on the base call keeps the ratio if the
    /// shared value changes.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        2 * base.CalculateCustomUtility(caster, casterPosition, target, abilityState, possibleTargets);
}

/// <summary>Bosses do not mind explosives, but leave unimportant targets alone.</summary>
public sealed class Brem_NormalBossAttackPlaybook() : ComparablePlaybook<IActiveAbility>(ActiveAbilityType.Brem_NormalBossAttack, UseWhen.Positive)
{
    /// <summary>
    /// This class derives from ComparablePlaybook directly, so neither the explosive check nor the
    /// override that admits all targets applies here. Changes to the shared normal attack base
    /// therefore do not reach it.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => Fix64.One;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        [new(target, Query.GetNormalAttackPrediction(caster, target, casterPosition))];
}

/// <summary>Strikes the healthiest enemy that it can reach, and goes only where it can.</summary>
public sealed class ProperKilly_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.ProperKilly_NormalAttack)
{
    /// <summary>The best that can be struck from any position; the same for all positions of one search.</summary>
    private int? _highestHealth;

    /// <summary>
    /// The maximum depends on the unit, the positions and the health values of one search. Without
    /// this reset a later search would compare its positions with an outdated number.
    /// </summary>
    public override void ResetCaches() => _highestHealth = null;

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        // Health is raised by one below, so a target at 0 still scores 1.
        int health = GetHealth(target);
        // With melee targets at 5 and 9 health, the first is skipped and the second scores 10.
        // Targets outside melee are not compared with the others and score their own health plus
        // one.
        return IsMeleeAttack(casterPosition, target) && health != GetHighestHealthOfMeleeTargets(casterPosition, possibleTargets)
            ? BaseUtility.SKIP
            : (Fix64)health + 1;
    }

    /// <summary>
    /// Keeps a position if it reaches the healthiest melee target of the whole search, or no melee
    /// target with health at all. If three positions reach 5, 9 and nothing, the second and third
    /// stay and the first is dropped.
    /// </summary>
    protected override bool IsValidTileForAbility(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions)
    {
        int best = GetHighestHealthOfMeleeTargets(unit, position);
        if (best == 0) return true;
        // Scans all positions once and then reuses the result for the others. The collection must
        // not be empty at this point, because Max throws on an empty sequence of integers.
        _highestHealth ??= possiblePositions.Max(possible => GetHighestHealthOfMeleeTargets(unit, possible));
        return best == _highestHealth;
    }

    private int GetHighestHealthOfMeleeTargets(IEntity unit, UnitPosition position) =>
        GetHighestHealthOfMeleeTargets(position, GetEligibleTargetsEntities(unit, position));

    /// <summary>
    /// Returns 0 when no target is in melee, which the tile check above treats as having nothing to
    /// compare.
    /// </summary>
    private int GetHighestHealthOfMeleeTargets(UnitPosition casterPosition, IReadOnlyList<IEntity> possibleTargets)
    {
        int highest = 0;
        foreach (var target in possibleTargets)
            if (IsMeleeAttack(casterPosition, target)) highest = Math.Max(highest, GetHealth(target));
        return highest;
    }

    private bool IsMeleeAttack(UnitPosition casterPosition, IEntity target) => Query.AreUnitsInMelee(casterPosition, target.GetUnitPosition(State));

    private static int GetHealth(IEntity unit) => unit?.GetStat(StatType.Health, StatPart.Current) ?? 0;
}

/// <summary>Those whose playbooks are not named after their ability.</summary>
public sealed class NormalAttackPlaybookRows : IPlaybookRows
{
    public void AddTo(PlaybookRegistrations registrations)
    {
        registrations.Add(ActiveAbilityType.NormalAttack, () => new NormalAttackPlaybook<IActiveAbility>());
        registrations.Add(ActiveAbilityType.AncientFury_NormalAttack, () => new AncientFury_NormalAttackAbilityPlaybook());
        registrations.Add(ActiveAbilityType.OptimizedGait_NormalAttack, () => new OptimizedGait_NormalAttackAbilityPlaybook());
    }
}
