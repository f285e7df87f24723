/*
 * An aura that puts IgnoreBattleFatigue on chosen friends around the owner. One range constant
 * feeds both the choice of targets and the three range getters, so the reported range and the real
 * one can't drift apart.
 */
namespace KalnBattle;

/// <summary>Friends near a unit with synapse ignore battle fatigue.</summary>
public sealed class SynapseEffect() : BaseEffect((AbilityOrEffect)EffectType.Synapse_Effect, UnitEffectType.Positive), IAuraEffect
{
    private const int Range = 2;

    public override int Priority => 1000;

    protected override RefreshEffectTrigger[] GetRefreshTriggers() =>
        [RefreshEffectTrigger.UnitPositionChanged, RefreshEffectTrigger.EffectsChanged, RefreshEffectTrigger.UnitsChanged];

    public UnitTrait GetTrait() => UnitTrait.Synapse;
    public IAmountFormula GetMaxRange() => DSL.Direct(Range);
    public IAmountFormula GetCurrentRange() => DSL.Direct(Range);
    public IAmountFormula GetNextTurnRange() => DSL.Direct(Range);

    /// <summary>
    /// A friend qualifies by any one of three groups. A Vharrids unit with battle fatigue but
    /// without synapse is in two of them, so the sum is passed through Unique.
    /// </summary>
    protected override TargetsSelector Targets
    {
        get
        {
            var friends = DSL.SurroundingFriends(DSL.Owner, Range, unique: true);
            return DSL.Unique(
                DSL.UnitsWithTrait(friends, UnitTrait.BattleFatigue) + DSL.UnitsWithTrait(friends, UnitTrait.InstinctiveBehaviour)
                + DSL.UnitsWithoutTrait(DSL.UnitsFromFaction(friends, UnitFaction.Vharrids), UnitTrait.Synapse));
        }
    }

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
}
