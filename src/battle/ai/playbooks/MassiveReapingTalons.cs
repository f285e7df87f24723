/*
 * Adds the value of a passive's hits to a regular attack by summing the score of each unit that
 * the ability selects; other attacks add nothing.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the damage to all enemies that are adjacent to both the owner and its target.</summary>
public sealed class MassiveReapingTalonsPlaybook() : StrikingPassivePlaybook<MassiveReapingTalonsAbility>(TriggeredAbilityType.MassiveReapingTalons)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!IsRegularAttack(utilityCase)) return 0;
        var (caster, position) = (utilityCase.Caster, utilityCase.CasterPosition);
        // The context describes the position under evaluation, with its main tile and all its
        // tiles, because both the damage and the target selection depend on it.
        var context = new AbilityEntities(
            actor: caster, caster: caster, owner: caster, target: utilityCase.Target, casterTile: position.MainTile, casterTiles: position.Tiles);
        int damage = Ability.GetAverageDamage(GetAbilityState(caster)).Calculate(context);
        return Sum(
            Ability.GetTargets().SelectUniqueUnits(context), unit => ScoreHits(utilityCase, unit, damage, Ability.GetDamageProfile(), Hits));
    }
}
