/*
 * Restores friends next to the caster, and in the derived ability also makes repaired machines
 * attack. RepairAbility supplies the targeting options, the repair and the basic check of the
 * target. Repair_GalvanicFieldAbility puts its own check before the basic one and its attack after
 * the basic repair. Its two static methods take what they need as arguments, so they can be used
 * without an instance.
 */
namespace KalnBattle;

/// <summary>
/// Adds an attack to the plain repair, and so also accepts machines that need no repair but have
/// something to attack.
/// </summary>
public sealed class Repair_GalvanicFieldAbility : RepairAbility
{
    /// <summary>Makes the machines among the units attack from where they stand. The owner's field limits their damage.</summary>
    public static AbilityBehaviour CreateAttackBehavior(DSLFactory dsl, TargetsSelector actingUnits)
    {
        var machines = dsl.MechanicalUnits(actingUnits);
        // Worked out for the acting machine from its initial attack, so later changes to that stat
        // do not count. With an attack of 40, dmgPct 50 and maxDmg 15, the result is min(15, 20) =
        // 15; with maxDmg 30 it is 20.
        var damage = dsl.Min(
            dsl.ConfigVar(TriggeredAbilityType.GalvanicField, dsl.Owner, Var.maxDmg),
            dsl.PercentageOf(
                dsl.StatAmount(dsl.ActiveTarget, StatType.Attack, StatPart.Initial),
                dsl.ConfigVar(TriggeredAbilityType.GalvanicField, dsl.Owner, Var.dmgPct)));
        // The order matters: the override must be there before the attack, and must go afterwards,
        // or it would also rule the machine's later attacks.
        return dsl.AddStatOverrideEffect(machines, EffectType.GalvanicField_DmgOverride, StatType.Attack, damage, isHidden: true)
            & dsl.PerformAIAttackFromCurrentPosition(machines, utilityEntity: dsl.Owner)
            & dsl.RemoveEffect(machines, EffectType.GalvanicField_DmgOverride);
    }

    /// <summary>Whether the field can be used on a unit that could attack; null for other units, where the rules for repairs decide.</summary>
    public static TargetingRule? GetInvalidAttackerReason(IAttackQuery attackQuery, IMatchState state, IEntity caster, IEntity? target, List<IEntity> targetTiles)
    {
        // Null means that this check has no opinion: there is no target, it is the caster, or it
        // has nothing to attack.
        if (target == null || target.Equals(caster) || !attackQuery.HasValidTargets(target, targetTiles, target.GetNormalAttackType())) return null;
        // These answers are final, as none of them is null. A machine gets None even in full
        // health, while a friend that is no machine gets ValidRequest.
        return target.IsEnemy(caster, state) ? TargetingRule.TargetIsFriendly : target.IsMechanical() ? TargetingRule.None : TargetingRule.ValidRequest;
    }

    /// <summary>
    /// The basic check runs only on null. None is a value, so it ends the check here.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        GetInvalidAttackerReason(AttackQuery, State, caster, target, targetTiles)
        ?? base.GetDynamicInvalidTargetReason(caster, casterTiles, target, targetTiles);

    /// <summary>
    /// The caster may repair itself but is taken out of the attackers, and a unit on several tiles
    /// acts once.
    /// </summary>
    protected override AbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        base.CreateBehaviour(abilityState) & CreateAttackBehavior(DSL, DSL.Units(DSL.Target, unique: true) - DSL.Caster);
}

/// <summary>Repairs a friend next to the caster.</summary>
public class RepairAbility() : ADeprecatedActiveAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.IfRangedCaster, TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    public virtual IAmountFormula RepairAmount() => HealAbility.HealAmount(DSL);
    /// <summary>
    /// The number of earlier uses is ignored, so repairing is not used up.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        if (target.IsEnemy(caster, State)) return TargetingRule.TargetIsFriendly;
        // A target that is not a unit passes here; only units must have something to repair.
        return !target.IsUnit() || AttackQuery.EntityCanBeRepaired(target, HealScope.Unit, hasStatsMissing: true, removeEffects: true)
            ? TargetingRule.None
            : TargetingRule.TargetIsRepairable;
    }

    /// <summary>
    /// The type is fixed to Repair, so the derived ability's repair is reported under it too.
    /// </summary>
    protected override AbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.Repair(DSL.Caster, DSL.Target, RepairAmount(), ActiveAbilityType.Repair);
}
