using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of playbooks for ranged attacks that also hit the units behind the target. Attacks on adjacent targets do not.</summary>
public abstract class StrikesBehindPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType)
    : StrikingPassivePlaybook<TAbility>(triggeredAbilityType) where TAbility : class, ITriggeredAbility
{
    protected abstract TargetsSelector UnitsBehindTarget { get; }

    /// <summary>The ability that the damage is credited to.</summary>
    protected abstract AbilityOrEffect? GetSource(UtilityAttackCase utilityCase);

    public sealed override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, tile, target) = (utilityCase.Caster, utilityCase.CasterTile, utilityCase.Target);
        if (!IsRegularAttack(utilityCase) || Query.AreEntitiesAdjacent(tile, target)) return 0;
        var behind = UnitsBehindTarget.SelectAllUnits(new AbilityEntities(target: target, casterTile: tile));
        if (behind.Count == 0) return 0;
        int damage = Config.GetVariableForLevel(Var.minDmg, GetAbilityState(caster));
        return Math.Max(Hits, 0)
            * Sum(behind, unit => ScoreHit(caster, utilityCase.CasterPosition, unit, GetSource(utilityCase), damage, Config.GetDamageProfile()));
    }
}
