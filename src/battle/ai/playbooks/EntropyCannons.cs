
/*
 * Predicts the damage of a multi-hit attack on the target alone, with damage, hits and profile
 * read from the ability, so ComparablePlaybook can weigh it.
 */
namespace KalnBattle.AI;

public sealed class EntropyCannonsPlaybook() : ComparablePlaybook<EntropyCannonsAbility>(ActiveAbilityType.EntropyCannons)
{
    public override bool CanHandleNullCasterTile => true;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}
