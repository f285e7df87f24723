using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability only on a target whose attack is as high as the highest among the enemies.</summary>
public sealed class SendInTheNextWavePlaybook() : Playbook<SendInTheNextWaveAbility>(ActiveAbilityType.SendInTheNextWave)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static context => context.Target.GetStat(StatType.Attack, StatPart.Current), GetHighestEnemyAttackStat(caster));

    private Fix64 GetHighestEnemyAttackStat(IEntity caster)
    {
        int highest = 1;
        foreach (var enemy in GetAllEnemies(caster)) highest = Math.Max(highest, enemy.GetStat(StatType.Attack, StatPart.Current));
        return highest;
    }
}
