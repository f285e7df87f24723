/*
 * Strikes one enemy anywhere on the board that IsWeakened accepts. The dynamic rule applies this
 * test when a target is chosen. The options for continuing leave that rule out, so an attack can
 * go on against a target that is no longer weakened.
 */
namespace KalnBattle;

/// <summary>Reaches the whole board, but only enemies in the contagion aura of the caster's team, or with lowered armour.</summary>
public sealed class EntropyCannonsAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    protected override TargetingOptions? GetTargetingOptionsForContinue() =>
        new TargetingOptions(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile);

    /// <summary>
    /// A target that is not a unit passes here, because the test makes sense for units only and
    /// TargetIsEnemy is a rule of its own.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        !target.IsUnit() || IsWeakened(DSL, DSL.Target).ShouldTrigger(new(caster: caster, actor: caster, target: target), EventTriggerType.Custom)
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    /// <summary>
    /// The aura is enough by itself. Lowered armour counts only if the initial value is above zero:
    /// with a negative modifier, an initial 20 passes and an initial 0 does not.
    /// </summary>
    internal static AbilityTrigger IsWeakened(DSLFactory dsl, TargetsSelector target) =>
        dsl.IsInTeamContagionsOfOshpelAura(target, dsl.Caster)
        | (dsl.HasNegativeModifier(target, StatType.FixedArmor)
            & dsl.AmountIsGreaterThanZero(dsl.StatAmount(target, StatType.FixedArmor, StatPart.Initial)));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(StrikeWithAbility(DSL.Target, GetDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Energy)), entities);
}
