/*
 * The owner is a tile, and Patients selects the units on it. That one selector serves as the
 * effect's targets, as the turn check for the reaction and as the base of the heal.
 */
namespace KalnBattle;

/// <summary>Heals units that start a turn on the tile.</summary>
public sealed class FirstAidHealEffect() : BaseEffect(TriggeredAbilityType.FirstAidHeal)
{
    private TargetsSelector Patients => DSL.Units(DSL.Owner, unique: true);

    protected override TargetsSelector Targets => Patients;
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsTurnOf(Patients);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        // Immune units are left out only here, so they can still start the reaction but are not
        // healed.
        var patients = DSL.UnitsWithoutTrait(Patients, UnitTrait.Immune);
        // The intersection limits the heal to patients whose turn it is. The amount is a share of
        // maximum health: 20 percent of 150 gives 30.
        return DSL.Heal(
            DSL.Tiles(patients), DSL.CurrentTurnUnits() & patients,
            DSL.PercentageOf(DSL.StatAmount(patients, StatType.Health, StatPart.Maximum), Constant(Const.HealPercentage)), new() { HealerIsTile = true });
    }
}
