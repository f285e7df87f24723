/*
 * Throws at the target and at up to two units directly behind it, with the same damage for each.
 * The dynamic rule refuses contaminated targets beforehand, and ExecuteBehaviour puts both throws
 * into one atomic group.
 */
namespace KalnBattle;

/// <summary>Also hits units behind the target. It has no use where the ground is contaminated already.</summary>
public sealed class BlightGrenadesAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.True,
        TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule | TargetingRule.AllowObscuredTarget),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamageFormula(AbilityState abilityState) => MinMaxDamage(abilityState);
    public int GetAttackHits() => GetHits();
    /// <summary>
    /// Behind is meant as seen from the caster's tiles, so the result changes with the caster's
    /// position.
    /// </summary>
    public TargetsSelector GetValidSecondaryTargetsSelector() => DSL.UnitsDirectlyBehind(DSL.CasterTiles, DSL.Target);
    public int GetMaxSecondaryTargets() => 2;

    /// <summary>
    /// One contaminated tile is enough to rule out a target that covers several.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        targetTiles.Exists(tile => tile.IsOnTileWithEffect(EffectType.Contaminated, State)) ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // If more than two units stand behind the target, chance decides which of them are hit.
        ExecuteAtomic(
            Throw(DSL.Target) & Throw(DSL.PickRandomly(GetValidSecondaryTargetsSelector(), GetMaxSecondaryTargets(), includeTaunt: true)), entities,
            GroupType.Ability_AtomicGroup);

        AbilityBehaviour Throw(TargetsSelector targets) =>
            StrikeWithAbility(targets, GetDamageFormula(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Plasma));
    }
}
