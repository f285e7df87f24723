using KalnCore;

namespace KalnBattle.AI;

/// <summary>For what also strikes those around the target, on whichever side they are: friends are feared for, all but the caster.</summary>
public abstract class StrikesAroundPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, AbilityVariableType damage)
    : StrikingPassivePlaybook<TAbility>(triggeredAbilityType) where TAbility : class, ITriggeredAbility
{
    private const int Neighbours = 6;

    /// <summary>How many of the tiles around the target are struck.</summary>
    protected virtual Fix64 StruckTiles => Neighbours;

    /// <summary>What may be left on each tile.</summary>
    protected virtual ProbableEffectEvent? GetGround(IEntity tile) => null;

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        // Blows of passive abilities are not followed by others.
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
