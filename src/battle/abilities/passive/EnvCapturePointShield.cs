/*
 * When a unit captures a territory that had no owner, it gets a shield worth a percentage of its
 * initial health, for a configured number of rounds.
 */
namespace KalnBattle;

/// <summary>Shields a unit that captures a territory without an owner.</summary>
public sealed class EnvCapturePointShieldAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TerritoryCaptured) & DSL.AmountIsZero(DSL.TerritoryOwner(DSL.Target));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // A missing, zero or negative percentage means no shield. With 20 percent and an initial
        // health of 300, the shield is 60.
        if (!Config.TryGetNumberConstant(Const.shieldPct, out var percentage) || percentage <= 0) return DSL.Nothing();
        return DSL.CreateShield(
            DSL.Actor, DSL.PercentageOf(DSL.StatAmount(DSL.Actor, StatType.Health, StatPart.Initial), percentage), friendly: true,
            DSL.TurnsFromRounds(Constant(Const.nrOfRounds)), AbilityType);
    }
}
