using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The button from a campaign to its elite campaign, and back. While that campaign is locked, the button tells what unlocks it.</summary>
public sealed class LinkedCampaignWidget : Behaviour
{
    private Image _icon = null!, _lock = null!;
    private TextLabel _name = null!;
    private ICampaignProgression _campaign = null!;

    public static LinkedCampaignWidget Create(EngineObject panel, Action<ICampaignProgression> onTap)
    {
        var button = At(Shape.New<Button>("LinkedCampaign", "button.danger", panel), Align.MiddleRight, -24, 2, 152, 138);
        var it = button.SceneObject.Add<LinkedCampaignWidget>();
        it._icon = Sign("devil", "text", button, Align.UpperCenter, 0, -14, 66);
        it._name = Text("", "heading.center", button, Align.LowerCenter, 0, 14, 140, 46, Align.MiddleCenter);
        it._lock = Sign("lock", "text", Panel("badge.dark", button, Align.UpperRight, 12, 12, 52, 52), Align.MiddleCenter, 0, 0, 42);
        button.Tap(() => onTap(it._campaign)).TellWhyNot(() => it._campaign?.IsLocked() == true ? GetReason(it._campaign) : null);
        return it;
    }

    /// <param name="shown">The campaign on the map.</param>
    /// <param name="linked">The campaign to which the button leads; null to hide the button.</param>
    public void Show(ICampaignProgression shown, ICampaignProgression? linked)
    {
        SceneObject.SetActive(linked != null);
        if (linked == null) return;
        var (isElite, isLocked) = (linked.CampaignType.IsElite(), linked.IsLocked());
        _campaign = linked;
        this.Style(isLocked ? "button.off" : isElite ? "button.danger" : "button.info");
        _icon.Sprite = Theme.Icon(isElite ? "devil" : "map");
        _name.Say(isElite ? "UI/CampaignScreen_Elite" : "UI/CampaignScreen_Normal");
        _lock.Transform.Parent!.SceneObject.SetActive(isLocked);
        if (TakeUnlock(shown, linked)) this.Pop(Motion.Slow);
    }

    /// <summary>Whether an elite campaign has just been unlocked by a victory in its normal campaign. True only once.</summary>
    internal static bool TakeUnlock(ICampaignProgression shown, ICampaignProgression elite)
    {
        if (!shown.RecentlyUnlocked || !elite.CampaignType.IsElite() || elite.IsLocked()) return false;
        shown.SeenUnlock();
        return true;
    }

    /// <summary>The reason why the campaign is locked.</summary>
    public static string GetReason(ICampaignProgression campaign) =>
        campaign.CampaignType == CampaignType.EliteMirror ? "UI/EliteMirrorCampaign_Panel_Locked_Description" : "UI/EliteCampaign_Panel_Locked_Description";
}
