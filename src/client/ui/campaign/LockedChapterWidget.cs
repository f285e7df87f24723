using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Describes a locked campaign on its map, and what unlocks it.</summary>
public sealed class LockedChapterWidget : Behaviour
{
    private TextLabel _description = null!, _reason = null!;
    private HorizontalLayout _heroRow = null!;
    private WidgetList<CampaignHeroUnlockWidget> _heroes = null!;
    private WidgetList<BremTemplateOfferWidget> _offers = null!;
    private IViewCommandExecutor _commands = null!;
    private IUnitProgression _units = null!;
    private CampaignRestrictionsButton _eligible = null!;

    /// <param name="onRestrictionsTapped">Called to show which heroes may fight in the campaign.</param>
    public static LockedChapterWidget Create(IWidgetOwner screen, EngineObject parent, IViewCommandExecutor commands, Action<SceneObject> onRestrictionsTapped)
    {
        var panel = Stack(parent, 20, "sheet");
        panel.ChildAlignment = Align.UpperCenter;
        var it = panel.SceneObject.Add<LockedChapterWidget>();
        it._commands = commands;
        it._description = Text("", "body.center", panel);
        var eligible = Row(panel);
        eligible.ChildAlignment = Align.MiddleCenter;
        it._eligible = CampaignRestrictionsButton.Create(eligible, onRestrictionsTapped);
        it._reason = Text("", "heading.center", panel).In("gold+30");
        it._heroRow = Row(panel, 16);
        it._heroRow.ChildAlignment = Align.MiddleCenter;
        it._heroes = new(screen, it._heroRow, CampaignHeroUnlockWidget.Size, CampaignHeroUnlockWidget.Size);
        it._offers = new(screen, panel);
        return it;
    }

    /// <param name="campaign">The campaign; null to hide the widget. A campaign that is not locked any more is announced as coming soon.</param>
    public void Show(ICampaignProgression? campaign, UserProgression player)
    {
        var units = _units = player.UnitProgression;
        SceneObject.SetActive(campaign != null);
        if (campaign == null) return;
        var isLocked = campaign.IsLocked();
        if (isLocked) _description.Say(KalnLocalization.Ui.CampaignDescriptionTerm(campaign.CampaignId, campaign.CampaignType));
        else _description.Say(KalnLocalization.Ui.CampaignScreen_ComingSoon_Description, campaign.CampaignId, campaign.CampaignType);
        // Where all heroes may fight, the restrictions are hidden.
        _eligible.Transform.Parent!.SceneObject.SetActive(campaign.UnlockConditionsConfig?.requiredUnits?.allowedFactions is { Count: > 0 });
        _eligible.Show(new(campaign.GetDeployableUnits(null, onlyUnlocked: true).Count(unit => unit.Unlocked), null));
        _reason.SceneObject.SetActive(isLocked);
        _heroRow.SceneObject.SetActive(false);
        if (!isLocked) return;
        var needed = campaign.UnlockConditionsConfig?.requiredUnits?.unlockedUnitIds ?? [];
        _reason.Say(GetReason(campaign));
        _heroRow.SceneObject.SetActive(needed.Count > 0);
        foreach (var id in needed) _heroes.Add().Show(id, units.HasUnitUnlocked(id), OnUnitTapped);
        // An offer may unlock the campaign at once.
        if (campaign.GetUnlockOffer() is { } offer && player.productsProgression.IsOfferStillActiveByConfigId(offer))
            _offers.Add().Show(player.productsProgression.GetOfferProductByConfigId(offer)!, ScreenType.BattleCampaign, campaign.CampaignId, seenAt: OfferSeenLocationId.CampaignUnlock);
    }

    /// <summary>The reason why the campaign is locked, for places that also show the heroes that unlock it.</summary>
    internal static string GetReason(ICampaignProgression campaign) => campaign.UnlockConditionsConfig?.requiredUnits?.unlockedUnitIds is { Count: > 0 } ? "UI/CampaignScreen_NeedsHeroes"
        : campaign.CampaignType.IsElite() ? LinkedCampaignWidget.GetReason(campaign) : TermOf(KalnLocalization.Ui.CampaignScreen_LockedCampaign_UnlockTooltip);

    private void OnUnitTapped(string unitId, bool isUnlocked) => CampaignHeroUnlockWidget.LeadTo(unitId, isUnlocked, _units, _commands);
}
