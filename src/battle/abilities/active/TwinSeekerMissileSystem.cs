/*
 * Strikes the living enemies that carry Lumivex and then puts Lumivex on the chosen target, all in
 * one atomic group.
 */
namespace KalnBattle;

/// <summary>Strikes all marked enemies, and marks the target for the next use.</summary>
public sealed class TwinSeekerMissileSystemAbility() : AActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    private const int MarkedRounds = 2;

    /// <summary>
    /// The chosen target is struck just when it already has the mark. With no marked enemy the list
    /// is empty, and the use does no more than mark.
    /// </summary>
    public TargetsSelector GetAttackTargets() => DSL.EntitiesWithEffects(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()), [EffectType.Lumivex]);
    public IAmountFormula GetDamageFormula(AbilityState abilityState) => MinMaxDamage(abilityState);
    public IAmountFormula GetHitsFormula() => DSL.Direct(GetHits());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Marking a target again gives it the full duration.
        var mark = AddEffect(EffectType.Lumivex, DSL.Target, DSL.TurnsFromRounds(MarkedRounds));
        // The strike has to stay ahead of the mark, or the target could be hit by the use that
        // marks it.
        ExecuteAtomic(
            StrikeWithAbility(GetAttackTargets(), GetDamageFormula(abilityState), GetHitsFormula(), GetDamageProfileOrDefault(DamageProfileType.Blast)) & mark,
            entities, GroupType.Ability_AtomicGroup);
    }
}
