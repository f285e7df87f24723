
/*
 * Predicts hits on the enemies around the evaluated position; the target parameter plays no part
 * in choosing them.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage to all adjacent enemies, which depends on their number.</summary>
public sealed class MurderousSwingPlaybook() : ComparablePlaybook<MurderousSwingAbility>(ActiveAbilityType.MurderousSwing)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Collected before the damage, because their number is an input to it: three enemies give
        // the damage for three. Without enemies the result is an empty list.
        List<IEntity> enemies = [.. Query.GetAdjacentEnemies(casterPosition, caster.GetCurrentOwnerEntityId())];
        var damage = Ability.GetCorrectDamage(abilityState, DSL.Direct(enemies.Count), isPrediction: true);
        var events = new List<ProbableDamageEvent>();
        foreach (var enemy in enemies)
            events.AddRange(GenerateMultiHitAttackPredictions(
                caster, casterPosition, enemy, DSL.Entities(enemies), damage, Ability.GetHits(), Ability.GetDamageProfile()));
        return events;
    }
}
