/*
 * Combines configured extra hits, left wholly to the base class, with a sub-effect for selected
 * friends.
 */
namespace KalnBattle;

public sealed class DovozHound_AdditionalHitsEffect() : ConfiguredHitsEffect(TriggeredAbilityType.DovozHound);

/// <summary>Friends with the configured id ignore battle fatigue.</summary>
public sealed class DovozHound_IgnoreBattleFatigueEffect() : BaseEffect(TriggeredAbilityType.DovozHound, UnitEffectType.Positive)
{
    /// <summary>
    /// The owner is subtracted from its friends, and units without the battle fatigue ability are
    /// dropped because they have nothing to ignore.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithTriggeredAbility(
        DSL.UnitsWithId(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, Config.GetStringConstant(Const.unitId)), TriggeredAbilityType.BattleFatigue);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
}
