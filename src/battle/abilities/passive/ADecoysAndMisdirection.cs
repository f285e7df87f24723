namespace KalnBattle;

/// <summary>Base of reactions to a unit that moves onto a decoy of the owner's side.</summary>
public abstract class ADecoysAndMisdirectionAbility : BaseTriggeredAbility
{
    /// <summary>The decoys that the actor has just destroyed by moving there.</summary>
    protected TargetsSelector ValidDeadDecoys => DSL.Filter(
        DSL.UnitsWithTrait(DSL.Friends(DSL.Owner, DSL.AllDeadUnits(), UnitSelectionType.Any), UnitTrait.Decoy, UnitSelectionType.Any),
        DSL.IsKilledThisTurn(DSL.ActiveTarget) & DSL.AreEqual(DSL.Killer(DSL.ActiveTarget), DSL.Actor)
        & DSL.Contains(DSL.Tiles(DSL.Actor), DSL.MainTileOfUnits(DSL.ActiveTarget)));
}
