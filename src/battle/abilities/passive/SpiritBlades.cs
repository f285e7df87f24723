/*
 * Strikes random enemies beside the caster's tile when the owner dies, fewer than nrOfTargets if
 * not enough stand there.
 */
namespace KalnBattle;

public sealed class SpiritBladesAbility : OnOwnDeathAbility
{
    /// <summary>
    /// One fixed amount for the ability's level, not a range from minimum to maximum.
    /// </summary>
    public int AttackDamage(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);

    /// <param name="dsl">The factory whose random numbers are used.</param>
    public TargetsSelector RandomAdjacentEnemies(DSLFactory dsl) =>
        dsl.PickRandomly(dsl.AdjacentEnemies(dsl.Caster, dsl.CasterTile, unique: true), Constant(Const.nrOfTargets));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Caster, RandomAdjacentEnemies(DSL), DSL.Direct(AttackDamage(abilityState)), AbilityType);
}
