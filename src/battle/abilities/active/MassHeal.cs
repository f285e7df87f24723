/*
 * Works on the caster's tile and its neighbours: darkness is lifted from the tiles, friends there
 * are healed, and enemies of black affinity are hit. The selectors and amounts are public methods,
 * and CreateBehaviour puts them together and returns the result instead of executing it.
 */
namespace KalnBattle;

/// <summary>Removes darkness around the caster, heals friends there, and hurts enemies of darkness.</summary>
public sealed class MassHealAbility() : ADeprecatedActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    public TargetsSelector TileTargets() => DSL.AdjacentTiles(DSL.CasterTile) + DSL.CasterTile;
    public TargetsSelector HealTargets() => DSL.Friends(DSL.Caster, DSL.Units(TileTargets(), unique: true));

    /// <summary>
    /// Enemies of another affinity stay unharmed even when they stand in the area.
    /// </summary>
    public TargetsSelector AttackTargets() =>
        DSL.UnitsWithAffinity(DSL.Enemies(DSL.Caster, DSL.Units(TileTargets(), unique: true)), UnitAffinity.Black);

    public IAmountFormula HealAmount(AbilityState abilityState) => Variable(Var.hpToHeal, abilityState);
    /// <summary>
    /// Gives the average as a single figure. The hit itself uses the full range from MinMaxDamage.
    /// </summary>
    public IAmountFormula DmgAmount(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // A friend must have something to gain, either health or the removal of effects. An enemy
        // must have black affinity, the same condition as in AttackTargets, so keep the two in
        // step.
        bool isValid = target.IsFriend(caster, State)
            ? AttackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true)
            : target.IsEnemy(caster, State) && target.HasAffinity(UnitAffinity.Black);
        return isValid ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.RemoveEffect(TileTargets(), EffectType.Darkness)
        & DSL.Heal(DSL.Caster, HealTargets(), HealAmount(abilityState))
        & HitWithAbility(AttackTargets(), MinMaxDamage(abilityState), DamageType.Magical);
}
