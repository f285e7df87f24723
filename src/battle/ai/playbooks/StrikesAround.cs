using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of playbooks for attacks that also hit the units around the target. Only the damage to friends is counted here, without the caster.</summary>
public abstract class StrikesAroundPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, AbilityVariableType damage)
    : StrikingPassivePlaybook<TAbility>(triggeredAbilityType) where TAbility : class, ITriggeredAbility
{
    private const int Neighbours = 6;

    /// <summary>The number of tiles around the target that are hit.</summary>
    protected virtual Fix64 StruckTiles => Neighbours;

    /// <summary>The effect that the attack may leave on each tile; null when there is none.</summary>
    protected virtual ProbableEffectEvent? GetGround(IEntity tile) => null;

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        // The attacks of passive abilities do not hit units around their target.
        if (!SpareFriendsUtility.IsWanted(UtilitiesDatabase) || utilityCase.AbilityType?.TriggeredAbility != null) return 0;
        var total = Fix64.Zero;
        foreach (var friend in Query.GetAdjacentFriends(target, caster))
        {
            if (friend.Equals(caster) || friend.Equals(target)) continue;
            total += ScoreHit(
                caster, position, friend, TriggeredAbilityType, Config.GetVariableForLevel(damage, GetAbilityState(caster)), Config.GetDamageProfile(),
                Fix64.Min(StruckTiles / Neighbours, Fix64.One));
            if (GetGround(friend.GetMainTile(State)!) is { } ground)
                total += ground.Probability * UtilitiesDatabase.GetUtility(UtilityType.AddedTileEffects, UtilityConfigCollectionType.Default)
                    .EvaluateAttack(UtilityAttackCase.ForEffect(caster, position, ground.Target, ground.EffectType));
        }
        return total;
    }
}
