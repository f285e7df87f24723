
/*
 * Scores the ability for the AI by predicting a multi-hit attack on the target and, beside it, the
 * health that the caster gives up for it.
 */
namespace KalnBattle.AI;

/// <summary>Weighs the damage of the shots against the health that they cost the caster.</summary>
public sealed class PokkaPokkaPokkaPlaybook() : ComparablePlaybook<PokkaPokkaPokkaAbility>(ActiveAbilityType.PokkaPokkaPokka, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateMultiHitAttackPredictions(
        caster, casterPosition, target, Ability.GetHitDamage(abilityState), Ability.GetNumHits().CalculateAverage(new AbilityEntities(caster: caster)),
        Ability.GetDamageProfile());

    /// <summary>
    /// The cost is a heal of negative amount with the caster as its own target, so it counts
    /// against the damage.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, caster, DSL.Caster, DSL.Negative(Ability.GetHealthToLose()));
}
