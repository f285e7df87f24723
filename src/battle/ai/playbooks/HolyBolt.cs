
namespace KalnBattle.AI;

/// <summary>Pushes whom it costs most, or hits one with an enemy directly behind.</summary>
public sealed class HolyBoltPlaybook() : ADisplacingPlaybook<HolyBoltAbility>(ActiveAbilityType.HolyBolt)
{
    protected override BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile)
    {
        foreach (var target in GetEligibleTargetsEntities(caster, tile))
            if (GetEnemyDirectlyBehind(caster, tile, target) != null) return GenerateAction(tile, target, target.GetStat(StatType.Health, StatPart.Current));
        return null;
    }
}
