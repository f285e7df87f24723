using KalnCore;

namespace KalnBattle.AI;

/// <summary>For friends around that are badly hurt. Machines get nothing from it.</summary>
public sealed class BloodChalicePlaybook() : ComparablePlaybook<BloodChaliceAbility>(ActiveAbilityType.BloodChalice)
{
    private static readonly Fix64 _minUtility = 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int threshold = Ability.Config.GetNumberConstant(AbilityConstantType.healthPct);
        int hurt = Query.GetAdjacentFriends(casterPosition, caster)
            .Count(friend => !friend.IsMechanical() && friend.GetStat(StatType.Health, StatPart.CurrentPct) < threshold);
        return hurt == 0
            ? new()
            : GenerateBucket(casterPosition, caster, hurt * GetUtilityValue("BloodChalice_AdjacentDamagedNonMechanicalFriend"), _minUtility);
    }
}
