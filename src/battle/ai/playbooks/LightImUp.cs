/*
 * Values a passive that follows a regular melee attack with extra hits. CalculateAttackUtility
 * first predicts the normal attack, then decides whether the extra hits land on the same target,
 * on a secondary one, or possibly on either. ScoreOthers averages over the possible secondary
 * targets, because it is not known which one will be hit.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the extra hits after a melee attack. They hit another unit if the target has died.</summary>
public sealed class LightImUpPlaybook() : StrikingPassivePlaybook<LightImUpAbility>(TriggeredAbilityType.LightImUp)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!IsMeleeAttack(utilityCase) || !IsRegularAttack(utilityCase)) return 0;
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        int hits = Hits, damage = Ability.GetAverageDamage(GetAbilityState(caster)).Calculate();
        var profile = Config.GetDamageProfile();
        var attack = Query.GetNormalAttackPrediction(caster, target, position);
        if (attack.WillBeKill) return ScoreOthers();

        var extra = Query.GetMultiHitAttackPrediction(caster, target, position, utilityCase.AbilityType, damage, profile, hits);
        var utility = Score(caster, position, target, extra);
        attack.Add(extra);
        // The extra hits are scored before they are merged, so the normal attack is not counted
        // here. An uncertain kill weighs both outcomes equally: 8 and 4 give 6.
        return attack.MightBeKill ? (utility + ScoreOthers()) / 2 : utility;

        Fix64 ScoreOthers() => Average(
            Ability.GetPossibleSecondaryTargets().SelectUniqueUnits(
                new AbilityEntities(actor: caster, caster: caster, owner: caster, target: target, casterTile: utilityCase.CasterTile)),
            unit => ScoreHits(utilityCase, unit, damage, profile, hits));
    }
}
