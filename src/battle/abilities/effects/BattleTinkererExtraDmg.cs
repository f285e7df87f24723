/*
 * Expresses the whole trade as one visible Attack modifier, computed per target from its current
 * attack.
 */
namespace KalnBattle;

/// <summary>Adds damage, but halves the target's own attack.</summary>
public sealed class BattleTinkererExtraDmgEffect() : AMutantStatModifierEffect(TriggeredAbilityType.BattleTinkerer)
{
    protected override StatType GetStatModificationStat(IEntity owner, IEntity target, IEntity effect) => StatType.Attack;
    protected override bool GetIsStatModificationHidden(IEntity owner, IEntity target, IEntity effect) => false;

    /// <summary>
    /// Integer division rounds the halved part down: with extraDmg 10 and attack 25, the result is
    /// 10 - 12 = -2, a net loss.
    /// </summary>
    protected override int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        Config.GetVariableForLevel(Var.extraDmg, GetAbilityState(effect)) - target.GetStat(StatType.Attack, StatPart.Current) / 2;
}
