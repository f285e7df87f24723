/*
 * Values abilities that heal or repair. Most of the playbooks override a prediction method, which
 * tells the base playbook how much health the target or the caster would regain, and some add a
 * custom or position utility for what the prediction leaves out. The Blood Chalice playbook
 * instead builds its bucket directly from a count of hurt friends. The rows class at the end
 * registers a playbook under an ability type that its class name does not match.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class HealPlaybook() : ComparablePlaybook<HealAbility>(ActiveAbilityType.Heal, UseWhen.Positive)
{
    /// <summary>A boss heals others, not itself.</summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        base.ShouldExecute(caster, casterPosition, target, attackHealUtility) && !(caster.IsBoss() && target.Equals(caster));

    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, DSL.Target, HealAbility.HealAmount(DSL));
}

public sealed class RepairPlaybook() : ComparablePlaybook<RepairAbility>(ActiveAbilityType.Repair, UseWhen.Positive)
{
    protected override OrderedDictionary<IEntity, RepairPredictionResult> MakeRepairPredictions(
        IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState)
    {
        // The context holds only the caster, so the amount cannot depend on the target here.
        int amount = Ability.RepairAmount().Calculate(new AbilityEntities(caster: caster));
        return new() { { target, Query.GetRepairPrediction(caster, new UnitPosition(casterTile), target, amount, HealScope.Unit) } };
    }
}

/// <summary>What the repaired machine can do with its health counts more than the health.</summary>
public sealed class Repair_GalvanicFieldPlaybook()
    : ComparablePlaybook<Repair_GalvanicFieldAbility>(ActiveAbilityType.Repair_GalvanicField, UseWhen.Positive)
{
    protected override OrderedDictionary<IEntity, RepairPredictionResult> MakeRepairPredictions(
        IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        new() { { target, Query.GetRepairPrediction(caster, new UnitPosition(casterTile), target, GetAmount(caster), HealScope.Unit) } };

    /// <summary>
    /// Gives half of the repaired share of maximum health, in percent, but only if the target has
    /// something to attack from where it stands. With 30 repaired and a maximum of 119 that is 30 /
    /// 120 * 100 / 2 = 12.5. The added 1 keeps the divisor from being zero, and the cast to Fix64
    /// must come before the division to keep the fraction.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        Query.HasValidTargets(target, target.GetUnitPosition(State), target.GetNormalAttackType())
            ? (Fix64)GetAmount(caster) / (target.GetStat(StatType.Health, StatPart.Maximum) + 1) * 100 / 2
            : Fix64.Zero;

    /// <summary>
    /// Both the prediction and the custom utility take the average from here, so they rest on the
    /// same amount.
    /// </summary>
    private int GetAmount(IEntity caster) => Ability.RepairAmount().CalculateAverage(new AbilityEntities(caster: caster));
}

/// <summary>Likes to heal itself amid enemies.</summary>
public sealed class MomentShacklePlaybook() : ComparablePlaybook<MomentShackleAbility>(ActiveAbilityType.MomentShackle, UseWhen.Worthwhile)
{
    /// <summary>
    /// The heal goes to the caster whatever the target is, so the caster is passed as the healed
    /// unit as well.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, caster, DSL.Caster, Ability.GetHealAmount(abilityState));

    /// <summary>
    /// Counts enemies around the position under evaluation, which need not be where the caster
    /// stands now: three of them give three times the configured value.
    /// </summary>
    protected override Fix64 CalculateCasterPositionUtility(IEntity caster, UnitPosition casterPosition, AbilityState abilityState) =>
        Query.GetAdjacentEnemies(casterPosition, caster).Count * GetUtilityValue("MomentShackle_AdjacentEnemy");
}

/// <summary>Beside healing it strengthens, once; some more than others.</summary>
public sealed class TwistedScience_HealPlaybook() : ComparablePlaybook<TwistedScience_HealAbility>(ActiveAbilityType.Heal_TwistedScience, UseWhen.Positive)
{
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, DSL.Target, HealAbility.HealAmount(DSL));

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        // With onlyActive: false an effect that is present but inactive counts too, so a unit that
        // already has it brings no further bonus. Its healing is still covered by the predictions.
        if (target.HasEffect(State, EffectType.TwistedScience_ExtraHp, onlyActive: false)) return Fix64.Zero;
        var utility = GetUtilityValue("TwistedScience_ExtraHpUtility");
        return target.HasFaction(UnitFaction.Vessikors) ? utility + GetUtilityValue("TwistedScience_ExtraDamageUtility") : utility;
    }
}

/// <summary>For friends around that are badly hurt. Machines get nothing from it.</summary>
public sealed class BloodChalicePlaybook() : ComparablePlaybook<BloodChaliceAbility>(ActiveAbilityType.BloodChalice)
{
    private static readonly Fix64 _minUtility = 1;

    /// <summary>
    /// Replaces the base evaluation without calling it, so the bucket depends on the count below
    /// and not on heal predictions.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int threshold = Ability.Config.GetNumberConstant(AbilityConstantType.healthPct);
        // The comparison is strict: with a threshold of 50, a friend at exactly 50 percent does
        // not count.
        int hurt = Query.GetAdjacentFriends(casterPosition, caster)
            .Count(friend => !friend.IsMechanical() && friend.GetStat(StatType.Health, StatPart.CurrentPct) < threshold);
        // The minimum applies to the count times the configured value, not to the count: with a
        // value of 0.5, two hurt friends would be needed to reach 1.
        return hurt == 0
            ? new()
            : GenerateBucket(casterPosition, caster, hurt * GetUtilityValue("BloodChalice_AdjacentDamagedNonMechanicalFriend"), _minUtility);
    }
}

/// <summary>Those whose playbooks are not named after their ability.</summary>
public sealed class HealPlaybookRows : IPlaybookRows
{
    public void AddTo(PlaybookRegistrations registrations) =>
        registrations.Add(ActiveAbilityType.Heal_TwistedScience, () => new TwistedScience_HealPlaybook());
}
