using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows how many of the player's heroes may fight, in the colour of the campaign's alliance. A tap or a resting mouse shows which heroes.</summary>
public sealed class CampaignRestrictionsButton : Behaviour
{
    private Image _grandAllianceFrame = null!;
    private TextLabel _eligibleCharacterAmountText = null!;

    /// <param name="EligibleCharacterAmount">The number of heroes; null to show none.</param>
    public sealed record ViewData(int? EligibleCharacterAmount, string? GrandAllianceId);

    public static CampaignRestrictionsButton Create(EngineObject parent, Action<SceneObject> onTap)
    {
        var row = Row(parent, 10, "pill");
        row.Padding = new(14, 18, 6, 6);
        var it = row.SceneObject.Add<CampaignRestrictionsButton>();
        Sign("people", "text", row, 34);
        it._eligibleCharacterAmountText = Text("", "body", row);
        it._grandAllianceFrame = Shape.New<Image>("Frame", "frame", row).Stretch();
        it._grandAllianceFrame.RaycastTarget = false;
        it._grandAllianceFrame.GetOrAddComponent<LayoutElement>().Ignore = true;
        row.Tell(() => onTap(row.SceneObject));
        return it;
    }

    public void Show(ViewData viewData)
    {
        _eligibleCharacterAmountText.SceneObject.SetActive(viewData.EligibleCharacterAmount != null);
        _eligibleCharacterAmountText.Say("UI/Tracks_HeroesAllowed", ("AMOUNT", viewData.EligibleCharacterAmount ?? 0));
        var frame = viewData.GrandAllianceId switch { "Chaos" => "frame.enemy", "Tharix" => "frame.epic", "Dominion" => "frame.own", _ => null };
        _grandAllianceFrame.SceneObject.SetActive(frame != null);
        if (frame != null) _grandAllianceFrame.Style(frame);
    }
}
