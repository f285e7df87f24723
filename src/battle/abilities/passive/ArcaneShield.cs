namespace KalnBattle;

/// <summary>After the owner's move, shields a friend near it: the nearest one, preferably of the owner's faction or of chaos. Without a friend it shields itself.</summary>
public sealed class ArcaneShieldAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var friends = DSL.UnitsWithoutTrait(DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true), UnitTrait.Steppable);
        var chosen = DSL.Cache(DSL.First(DSL.SortByFormula(DSL.Randomize(friends) + DSL.Owner, Score, ascending: true), 1), matchAbilityEntities: false);
        return DSL.CreateShield(chosen, Variable(Var.shieldHp, abilityState), friendly: true, DSL.TurnsFromRounds(1), AbilityType, combineAmount: true);
    }

    /// <summary>The lowest score wins. One tile of distance counts more than faction and trait together, and the owner has the highest score.</summary>
    private IAmountFormula Score => DSL.Sum(
        DSL.Multiply(DSL.AverageDistance(DSL.Owner, DSL.ActiveTarget), DSL.Direct(3)),
        DSL.ConditionalAmount(DSL.IsSameFaction(DSL.Owner, DSL.ActiveTarget), DSL.Zero, DSL.One),
        DSL.ConditionalAmount(DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Chaos), DSL.Zero, DSL.One),
        DSL.ConditionalAmount(DSL.AreEqual(DSL.ActiveTarget, DSL.Owner), DSL.Direct(Config.GetNumberConstant(Const.range) * 3 + 4)));
}
