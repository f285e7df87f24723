namespace KalnBattle;

/// <summary>Adds the stats of the devoured unit to the owner's, up to a limit.</summary>
public sealed class NomNomOnDevourAbility : FiredPart
{
    public int MaxHp(AbilityState abilityState) => Config.GetVariableForLevel(Var.hp, abilityState);
    public int MaxArmor(AbilityState abilityState) => Config.GetVariableForLevel(Var.armor, abilityState);
    public int MaxAttack(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddHealth(DSL.Caster, FromTarget(StatType.Health, MaxHp(abilityState)))
        & DSL.AddArmor(DSL.Caster, FromTarget(StatType.Armor, MaxArmor(abilityState)))
        & DSL.ChangeStat(
            DSL.Caster, new(StatType.Attack, StatPart.Modification), ChangeStatMode.Modify, FromTarget(StatType.Attack, MaxAttack(abilityState)), DSL.Target);

    // The selection type includes dead units, because the devoured unit may be dead already.
    private IAmountFormula FromTarget(StatType stat, int max) =>
        DSL.Min(DSL.Direct(max), DSL.StatAmount(DSL.Target, stat, selectionType: UnitSelectionType.Any));
}
