using KalnCore;

namespace KalnBattle.AI;

/// <summary>Retreats from positions with adjacent enemies, if there are several or a friend is adjacent, too.</summary>
public sealed class FightingRetreatPlaybook() : Playbook<FightingRetreatAbility>(ActiveAbilityType.FightingRetreat)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int enemies = Query.GetAdjacentEnemies(casterPosition.MainTile, caster).Count;
        int friends = enemies == 0 ? 0 : Query.GetAdjacentFriends(casterPosition.MainTile, caster).Count(friend => !friend.Equals(caster));
        return GenerateBucket(casterPosition, caster, enemies + friends, minUtility: 2);
    }
}
