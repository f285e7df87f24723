using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<CampaignUnlockedPopup> campaignUnlockedPopup => field ??= Create<CampaignUnlockedPopup>();
}

/// <summary>Tells that a campaign was unlocked and what it is about, with the narrator or the final boss.</summary>
public sealed class CampaignUnlockedPopup : PanelPopup
{
    private Image _boss = null!, _elite = null!, _regular = null!;
    private TextLabel _name = null!, _description = null!, _hint = null!;
    private Action? _screenClosed;

    protected override string Title => TermOf(KalnLocalization.Ui.Campaign_Unlock_Popup_SubTitle);

    public void Show(ICampaignProgression campaign, Action? screenClosed)
    {
        // If the popup is asked for again while it is open, both callers are called back.
        _screenClosed += screenClosed;
        var (id, type) = (campaign.CampaignId, campaign.CampaignType);
        _boss.Sprite = campaign.GetTeller(Menus.Player.campaignProgressions) is { } teller ? PortraitArt.Get(UnitArt.Look(teller), 512, clear: true)
            : campaign.GetBossId(0) is { } boss ? PortraitArt.Get(UnitArt.Look(boss) with { IsBoss = true }, 512, clear: true) : null;
        _elite.SceneObject.SetActive(type.IsElite());
        _regular.SceneObject.SetActive(!type.IsElite());
        _name.Say(KalnLocalization.Ui.CampaignTitle, id, type);
        _description.Say(KalnLocalization.Ui.CampaignDescription, id, type);
        var hint = TermOf(text => KalnLocalization.Ui.Campaign_Unlock_Popup_Info(text, type));
        _hint.SceneObject.SetActive(Terms.Has(hint));
        _hint.Say(hint);
        AnimateShow();
        SoundPlayer.Instance?.OnCampaignUnlocked();
    }

    protected override void Build()
    {
        var stage = Shape.New<RectTransform>("Boss", "", Body).Size(0, 420);
        Light("gold/60", stage, Align.MiddleCenter, 0, 0, 900, 620, "rays").Spin();
        _boss = Picture(null, stage, Align.LowerCenter, 0, 0, 420, 420);
        _elite = Sign("devil", "enemy+30", stage, Align.UpperRight, -60, -20, 110);
        _regular = Picture(SoftArt.Get("skull"), stage, Align.UpperRight, -60, -20, 110, 110);
        _name = Text("", "title.center", Body);
        _description = Text("", "body.center", Body);
        _hint = Text("", "body.center", Body).In("gold+30");
        Act(KalnLocalization.Ui.Campaign_Unlock_Popup_ContinueButton, "button.primary", Body, HandleOnCloseTapped).Main().Breathe();
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        var closed = _screenClosed;
        _screenClosed = null;
        closed?.Invoke();
    }
}

internal static class CampaignTeller
{
    /// <summary>The hero that narrates a mirror campaign: the one that unlocks it. The bosses of these campaigns are friends of the player.</summary>
    /// <returns>Null for campaigns of the player's own side.</returns>
    public static string? GetTeller(this ICampaignProgression campaign, ICampaignProgressions campaigns) => campaign.CampaignType switch
    {
        CampaignType.Mirror => campaign.UnlockConditionsConfig?.requiredUnits?.unlockedUnitIds?.FirstOrDefault(),
        CampaignType.EliteMirror => campaigns.GetLinkedCampaign(campaign.CampaignType, campaign.CampaignId)?.GetTeller(campaigns),
        _ => null,
    };
}
