
namespace KalnBattle;

/// <summary>The first attack in an enemy's turn can't take more than a share of the owner's current health.</summary>
public sealed class HypersensoryAbilities_MinimalHealthEffect() : BaseEffect(TriggeredAbilityType.HypersensoryAbilities)
{
    protected override AbilityTrigger ActiveWhen =>
        DSL.IsEnemyTurn(DSL.Owner) & !DSL.HasBeenAttackedAmountThisTurnIsEqualOrGreater(DSL.Owner, DSL.One);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var health = owner.GetStat(StatType.Health, StatPart.Current);
        var share = Math.Round(health * (decimal)Config.GetVariableForLevel(Var.hpPct, GetAbilityState(effect)) / 100, MidpointRounding.ToEven);
        target.GetComponent<HealthComponent>().MinimumValue = Math.Min((int)share, health - 1);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => target.GetComponent<HealthComponent>().MinimumValue = null;
}
