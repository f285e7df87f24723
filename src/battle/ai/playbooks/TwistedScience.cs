/*
 * Supplies two inputs for rating a heal: the predicted heal events, and a custom utility for the
 * extra effects that the heal brings to the target.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets that the heal has not strengthened yet, above all Vessikors, which also gain damage.</summary>
public sealed class TwistedScience_HealPlaybook() : ComparablePlaybook<TwistedScience_HealAbility>(ActiveAbilityType.Heal_TwistedScience, UseWhen.Positive)
{
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, DSL.Target, HealAbility.HealAmount(DSL));

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        // Inactive effects count too, so a target that already carries the bonus in any state gets
        // no custom utility.
        if (target.HasEffect(State, EffectType.TwistedScience_ExtraHp, onlyActive: false)) return Fix64.Zero;
        var utility = GetUtilityValue("TwistedScience_ExtraHpUtility");
        // With utilities of 2 and 3, a Vessikor would get 5 and another target 2.
        return target.HasFaction(UnitFaction.Vessikors) ? utility + GetUtilityValue("TwistedScience_ExtraDamageUtility") : utility;
    }
}
