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

/// <summary>A campaign has opened: who waits at its end, and what it is about.</summary>
public sealed class CampaignUnlockedPopup : PanelPopup
{
    private Image _boss = null!, _elite = null!;
    private TextLabel _name = null!, _description = null!, _hint = null!;
    private Action? _screenClosed;

    protected override string Title => "UI/CampaignUnlocked_Header_2";

    public void Show(ICampaignProgression campaign, Action? screenClosed)
    {
        _screenClosed = screenClosed;
        var (id, type) = (campaign.CampaignId, campaign.CampaignType);
        _boss.Sprite = campaign.GetBossId(0) is { } boss ? PortraitArt.Get(UnitArt.Look(boss) with { IsBoss = true }, 512, clear: true) : null;
        _elite.SceneObject.SetActive(type.IsElite());
        _name.Say(KalnLocalization.Ui.CampaignTitleTerm(id, type));
        _description.Say(KalnLocalization.Ui.CampaignDescriptionTerm(id, type));
        var hint = $"UI/{type}CampaignUnlocked_Info";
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
        _name = Text("", "title.center", Body);
        _description = Text("", "body.center", Body);
        _hint = Text("", "body.center", Body).In("gold+30");
        Act("UI/CampaignUnlocked_Continue_Button", "button.primary", Body, HandleOnCloseTapped).Main().Breathe();
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        var closed = _screenClosed;
        _screenClosed = null;
        closed?.Invoke();
    }
}
