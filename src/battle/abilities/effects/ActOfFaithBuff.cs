/*
 * Modifies the target's critical chance by a fixed number and its critical damage by a share of
 * the initial value. An update repeats the whole apply step, and reverting resets the modification
 * of both stats.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Raises the chance and the damage of the target's critical hits.</summary>
public sealed class ActOfFaithBuffEffect() : BaseEffect(TriggeredAbilityType.ActOfFaithAbility)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        Change(target, effect, StatType.CriticalChance, Config.GetNumberConstant(Const.extraCritChance));
        var share = Fix64.RoundToHundredths((Fix64)Config.GetNumberConstant(Const.extraCritDmgPct) / 100);
        // The share is taken from the initial stat, so earlier modifications do not compound. With
        // 33 percent of 50 the product is 16.5, which becomes 17. Rounding to hundredths first
        // keeps a tiny fixed-point excess from lifting a whole result by one.
        Change(target, effect, StatType.CriticalDamage, (int)Fix64.Ceiling(Fix64.RoundToHundredths(target.GetStat(StatType.CriticalDamage, StatPart.Initial) * share)));
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ChangeStat(target, effect, new(StatType.CriticalChance, StatPart.ResetModification), 0);
        ChangeStat(target, effect, new(StatType.CriticalDamage, StatPart.ResetModification), 0, selectionType: UnitSelectionType.OnlyAliveAndTargetable);
    }

    private void Change(IEntity target, IEntity effect, StatType stat, int amount) =>
        ChangeStat(target, effect, new(stat, StatPart.Modification), amount, selectionType: UnitSelectionType.OnlyAliveAndTargetable);
}
