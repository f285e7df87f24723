using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Adds the splinters of a ranged attack, which hit all units next to the target, friends included. Melee attacks have none; otherwise the caster itself would count as hit and avoid such attacks.
/// </summary>
public sealed class ShrapnelPlaybook() : StrikingPassivePlaybook<ShrapnelAbility>(TriggeredAbilityType.Shrapnel)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, target) = (utilityCase.Caster, utilityCase.Target);
        if (!IsRegularAttack(utilityCase)
            || Query.GetAttackWeaponForDefaultNormalAttack(caster, utilityCase.CasterPosition.Tiles, target)?.Value is not { IsMelee: false }) return 0;
        int damage = Config.GetVariableForLevel(Var.minDmg, GetAbilityState(caster));
        return Math.Max(Hits, 0) * Sum(DSL.AdjacentUnits(DSL.Entity(target), unique: true).SelectUniqueUnits(), unit =>
        {
            // The damage to each unit is scored as if it hit the target.
            var prediction = Query.GetAttackPrediction(
                caster, unit, utilityCase.CasterTile, utilityCase.AbilityType, damage, damageProfileType: DamageProfileType.Blast);
            var utility = Score(caster, utilityCase.CasterPosition, target, prediction);
            return unit.IsFriend(caster, State) ? -utility : utility;
        });
    }
}
