/*
 * Values the extra hit that the passive pistol adds to an attack. An attack that is not regular or
 * not on an adjacent target gives 0; otherwise ScoreHit rates the damage for the caster's level.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the pistol's damage to normal attacks on adjacent targets.</summary>
public sealed class HeavyCoilPistolPlaybook() : StrikingPassivePlaybook<HeavyCoilPistolAbility>(TriggeredAbilityType.HeavyCoilPistol)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, target) = (utilityCase.Caster, utilityCase.Target);
        // Both units are fixed in the condition itself, so a default context is enough.
        if (!IsRegularAttack(utilityCase) || !DSL.IsAdjacent(DSL.Entity(caster), DSL.Entity(target)).ShouldTrigger(default, EventTriggerType.Custom)) return 0;
        int damage = Config.GetVariableForLevel(Var.dmg, GetAbilityState(caster));
        return ScoreHit(caster, utilityCase.CasterPosition, target, utilityCase.AbilityType, damage, Config.GetDamageProfile());
    }
}
