
namespace KalnBattle.AI;

/// <summary>Pushes the target that would lose the most by its new tile. Otherwise hits a target with an enemy directly behind it.</summary>
public sealed class HolyBoltPlaybook() : ADisplacingPlaybook<HolyBoltAbility>(ActiveAbilityType.HolyBolt)
{
    protected override BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile)
    {
        foreach (var target in GetEligibleTargetsEntities(caster, tile))
            if (GetEnemyDirectlyBehind(caster, tile, target) != null) return GenerateAction(tile, target, target.GetStat(StatType.Health, StatPart.Current));
        return null;
    }
}
