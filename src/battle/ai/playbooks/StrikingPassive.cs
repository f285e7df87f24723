/*
 * Turns the extra attacks of passive abilities into utilities that derived playbooks can add up.
 * ScoreHit and ScoreHits obtain a prediction for one hit or for several, and both pass it to
 * Score, which wraps it in a damage event for the inherited scoring. Sum and Average apply such a
 * score to a list of units.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of playbooks for passive abilities that attack, with predictions of these attacks.</summary>
public abstract class StrikingPassivePlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class, ITriggeredAbility
{
    protected AbilityConfiguration Config => Ability.Config;
    protected int Hits => Config.GetNumberConstant(Const.nrOfHits);

    /// <summary>The utility of one hit.</summary>
    protected Fix64 ScoreHit(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? ability, int damage, DamageProfileType? profile,
        Fix64? probability = null) =>
        Score(caster, casterPosition, target, Query.GetAttackPrediction(caster, target, casterPosition, ability, damage, damageProfileType: profile), probability);

    /// <summary>The utility of several hits in a row.</summary>
    protected Fix64 ScoreHits(UtilityAttackCase attack, IEntity target, int damage, DamageProfileType? profile, int hits) => Score(
        attack.Caster, attack.CasterPosition, target,
        Query.GetMultiHitAttackPrediction(attack.Caster, target, attack.CasterPosition, attack.AbilityType, damage, profile, hits));

    /// <summary>
    /// The probability covers hits that are not certain: StrikesAroundPlaybook passes 0.5 when
    /// three of the six neighbouring tiles are struck.
    /// </summary>
    protected Fix64 Score(IEntity caster, UnitPosition casterPosition, IEntity target, DamagePredictionResult prediction, Fix64? probability = null) =>
        CalculateUtilityFromDamageEvent(new ProbableDamageEvent(target, prediction, probability), caster, casterPosition);

    /// <summary>The average score of the units; 0 when there are none.</summary>
    protected static Fix64 Average(List<IEntity> units, Func<IEntity, Fix64> score) => units.Count == 0 ? Fix64.Zero : Sum(units, score) / units.Count;

    /// <summary>
    /// A unit that is listed twice counts twice. An empty list gives 0, but Average must still test
    /// for it before dividing.
    /// </summary>
    protected static Fix64 Sum(List<IEntity> units, Func<IEntity, Fix64> score)
    {
        var sum = Fix64.Zero;
        foreach (var unit in units) sum += score(unit);
        return sum;
    }
}
