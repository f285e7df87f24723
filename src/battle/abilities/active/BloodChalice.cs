/*
 * Sets the health of adjacent friends to a share of their maximum and then gives them healing on
 * attack and extra piercing for one round. GetTargets supplies the units for all three steps,
 * while the dynamic rule decides which targets may be chosen.
 */
namespace KalnBattle;

/// <summary>Sets the health of living friends next to the caster to a fixed share, even if they had more, and strengthens their attacks.</summary>
public sealed class BloodChaliceAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsFriendly | TargetingRule.AddCasterIfAtLeastOneTarget | TargetingRule.TargetMatchesDynamicRule),
    AbilityAttackType.Others)
{
    public TargetsSelector GetTargets()
    {
        // Mechanical and immune units are taken out, so neither their health nor their attacks are
        // changed.
        var friends = DSL.AdjacentFriends(DSL.Caster, unique: true);
        return DSL.UnitsWithoutTrait(friends - DSL.MechanicalUnits(friends), UnitTrait.Immune);
    }

    /// <summary>
    /// ActiveTarget makes each friend's own maximum the base. Fractions are dropped: 35 percent of
    /// 90 is 31.5 and gives 31.
    /// </summary>
    public AbilityBehaviour GetSetHealthBehaviour() => DSL.ChangeStat(
        GetTargets(), new(StatType.Health, StatPart.Current), ChangeStatMode.Set,
        DSL.PercentageOf(DSL.StatAmount(DSL.ActiveTarget, StatType.Health, StatPart.Maximum), Constant(Const.healthPct), RoundingRule.Floor));

    /// <summary>
    /// The caster passes without further checks because the targeting options add it to the
    /// targets. Anyone else must be adjacent and not mechanical.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && (target.Equals(caster) || BattleQuery.AreEntitiesAdjacent(casterTiles, targetTiles) && !target.IsMechanical())
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        GetSetHealthBehaviour()
        + DSL.AddEffect(EffectType.BloodChalice_HealOnAttack, AbilityStateReference, DSL.Owner, GetTargets(), DSL.TurnsFromRounds(1))
        + DSL.AddStaticStatModifierEffect(
            GetTargets(), EffectType.BloodChalice_ExtraPiercing, StatType.ExtraPierceMelee, Variable(Var.extraPierceRatio, abilityState),
            DSL.TurnsFromRounds(1)),
        entities);
}
