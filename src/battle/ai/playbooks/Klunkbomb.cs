/*
 * Predicts a direct strike on the target plus splinter strikes, then corrects the score for
 * friends standing near it. MakeDamagePredictions supplies the damage events, and
 * CalculateCustomUtility returns a penalty that is zero or scales with the number of friendly
 * neighbours. Both rely on GetNeighbours and Strike, so the reward and the penalty use the same
 * neighbour selection, minimum damage and damage profile.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the damage of the splinters for each enemy next to the target, and subtracts it for each friend.</summary>
public sealed class KlunkbombPlaybook() : ComparablePlaybook<KlunkbombAbility>(ActiveAbilityType.Klunkbomb)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = Strike(caster, casterPosition, target, abilityState, Ability.GetHits());
        foreach (var unit in GetNeighbours(target))
            if (!unit.IsFriend(caster, State)) events.AddRange(Strike(caster, casterPosition, target, abilityState, Ability.GetHits2()));
        return events;
    }

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        int friends = GetNeighbours(target).Count(unit => unit.IsFriend(caster, State));
        // Without friendly neighbours there is no penalty, so the splash prediction is skipped.
        if (friends == 0) return Fix64.Zero;
        var splash = Fix64.Zero;
        foreach (var damage in Strike(caster, casterPosition, target, abilityState, Ability.GetHits2()))
            splash += CalculateUtilityFromDamageEvent(damage, caster, casterPosition);
        // Negative because friends are hit: 2 friends and a splash worth 5 give -10.
        return -friends * splash;
    }

    private List<IEntity> GetNeighbours(IEntity target) => Ability.GetOtherTargets().SelectUniqueUnits(new AbilityEntities(target: target));

    private List<ProbableDamageEvent> Strike(IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, int hits) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState)), hits,
            Ability.GetDamageProfile());
}
