
/*
 * Replaces the prediction for a single target with one event per unit that the ability's own
 * target selector returns, each using the ordinary normal attack prediction.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the normal attack for each unit that it hits, not only for the target.</summary>
public sealed class AncientFury_NormalAttackAbilityPlaybook()
    : ABrem_NormalAttackPlaybook<AncientFury_NormalAttackAbility>(ActiveAbilityType.AncientFury_NormalAttack)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // The tiles come from the planned position, not from where the caster stands now.
        var context = new AbilityEntities(
            caster: caster, target: target, targetTiles: target.GetTiles(State), casterTiles: casterPosition.Tiles, currentAbilityOrEffect: ActiveAbilityType);
        return Ability.GetTargets().SelectUniqueUnits(context)
            .ConvertAll(unit => new ProbableDamageEvent(unit, Query.GetNormalAttackPrediction(caster, unit, casterPosition)));
    }
}
