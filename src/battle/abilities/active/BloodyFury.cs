/*
 * Attacks the target with a number of hits that grows with the attacks the caster has suffered,
 * and passes leftover hits on to adjacent enemies in a prepared order.
 */
namespace KalnBattle;

/// <summary>Hits more often the more often the caster was attacked. Hits left over when the target dies go to other enemies.</summary>
public sealed class BloodyFuryAbility() : AActiveAbility(new(TargetingOptions.BremMeleeAttackOptions), AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetNumTotalHits() => DSL.Sum(DSL.Direct(GetHits()), GetNumExtraHits());

    /// <summary>
    /// The cap leaves room for the basic hits, so the total stays within maxNrOfHits. With 3 basic
    /// hits, 1 extra per attack and a maximum of 6, five attacks suffered add 3, not 5.
    /// </summary>
    public IAmountFormula GetNumExtraHits() => DSL.Min(
        DSL.Multiply(Constant(Const.extraHit), DSL.TotalTimesAttacked(DSL.Owner)), DSL.Difference(Constant(Const.maxNrOfHits), DSL.Direct(GetHits())));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Drawn a single time, so that the order of the other enemies is predicted with the same
        // damage that is then dealt.
        var damage = DSL.DrawnOnce(MinMaxDamage(abilityState), entities);
        var profile = DSL.Direct(GetDamageProfile());
        var others = DSL.SortTargetsByDamagePredictionSelector(
            DSL.Owner, DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, unique: true) - DSL.Target), DSL.Direct(AbilityType), damage, DSL.One, profile);
        Execute(DSL.ChainLeftOverHitsAttackDamage(DSL.Owner, DSL.Target, damage, profile, GetNumTotalHits(), AbilityType, others), entities);
    }

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfHitsCurrent, GetNumTotalHits().Calculate(entities) } };
}
