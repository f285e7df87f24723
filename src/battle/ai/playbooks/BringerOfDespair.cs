
/*
 * Predicts the hits on the chosen target and, when the selector yields a unit, on a bonus target,
 * and returns both in one list.
 */
namespace KalnBattle.AI;

public sealed class BringerOfDespairPlaybook()
    : ComparablePlaybook<BringerOfDespairAbility>(ActiveAbilityType.BringerOfDespair, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState);
        var profile = Ability.GetDamageProfile();
        var events = GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsToMainTarget(), profile);
        // The context carries the tile of the evaluated position, not the one the caster stands on
        // now, so the bonus target is looked up from there.
        var context = new AbilityEntities(caster: caster, owner: caster, target: target, casterTile: casterPosition.MainTile);
        if (Ability.GetValidBonusTargets().SelectUnit(context) is { } bonus)
            events.AddRange(GenerateMultiHitAttackPredictions(caster, casterPosition, bonus, amount, Ability.GetHitsToBonusTarget(), profile));
        return events;
    }
}
