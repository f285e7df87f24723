
/*
 * Predicts a cast on one target from the ability's damage, its average number of hits and the
 * damage profile selected for the caster.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage with the type of the caster's own melee weapon.</summary>
public sealed class SkyStrikePlaybook() : ComparablePlaybook<SkyStrikeAbility>(ActiveAbilityType.SkyStrike, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Hits and profile are worked out for the tile in casterPosition, which may differ from
        // the caster's present one.
        var context = new AbilityEntities(caster: caster, target: target, casterTile: casterPosition.MainTile);
        return GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetNumHits().CalculateAverage(context),
            Ability.GetDamageProfile().Select(context));
    }
}
