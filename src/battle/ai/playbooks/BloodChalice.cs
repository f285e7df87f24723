using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when adjacent friends have less health than its threshold. Machines gain nothing from it.</summary>
public sealed class BloodChalicePlaybook() : ComparablePlaybook<BloodChaliceAbility>(ActiveAbilityType.BloodChalice)
{
    private static readonly Fix64 _minUtility = 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int hurt = LacksOfFriends(caster, casterPosition).Count(lack => lack > 0);
        return hurt == 0
            ? new()
            : GenerateBucket(casterPosition, caster, hurt * GetUtilityValue("BloodChalice_AdjacentDamagedNonMechanicalFriend"), _minUtility);
    }

    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        LacksOfFriends(caster, casterPosition).Sum() > 0;

    /// <summary>The difference between the health threshold of the ability and each adjacent friend's health, in percent. It is negative for friends above the threshold.</summary>
    private IEnumerable<int> LacksOfFriends(IEntity caster, UnitPosition casterPosition)
    {
        int threshold = Ability.Config.GetNumberConstant(AbilityConstantType.healthPct);
        return Query.GetAdjacentFriends(casterPosition, caster).Where(friend => !friend.IsMechanical())
            .Select(friend => threshold - friend.GetStat(StatType.Health, StatPart.CurrentPct));
    }
}
