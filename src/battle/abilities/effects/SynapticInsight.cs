namespace KalnBattle;

/// <summary>From afar, at those whom the hive has surrounded.</summary>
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
