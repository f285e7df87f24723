namespace KalnBattle;

/// <summary>Gives the owner's ranged attacks extra hits on targets next to friends of the Vharrids faction or in the synapse range of its team.</summary>
public sealed class SynapticInsight_ExtraHitsEffect() : BonusEffect(TriggeredAbilityType.SynapticInsight)
{
    protected override EffectBonus? AttackHits
    {
        get
        {
            var friends = DSL.UnitsFromFaction(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), UnitFaction.Vharrids);
            return EffectBonus.ForAddition(
                OwnerAttacksFromAfar
                & (DSL.Any(friends, DSL.IsAdjacent(DSL.Target, DSL.ActiveTarget)) | DSL.IsInTeamSynapseRange(DSL.Target, DSL.Owner)),
                Constant(Const.extraHit), null, null);
        }
    }
}
