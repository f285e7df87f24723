/*
 * Shows a heading and one card with a picture, a text and two buttons that lead to the quests and
 * to the standard campaign; Build sets up all of it, so a user only has to add the widget to a
 * list.
 */
using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lists where gems come from, as they are not sold.</summary>
public sealed class GemSourcesWidget : PoolableWidget
{
    protected override void Build()
    {
        this.AsStack(12);
        Text("UI/ShopScreen_Categories_Title_Gems", "heading", this);
        var card = Row(this, 20, "line");
        (card.Padding, card.ChildAlignment) = (new(24, 24, 20, 20), Align.MiddleLeft);
        Parts.Thing("gems.3", "rare", card, Align.MiddleLeft, 0, 0, 180).Flow();
        // Grows to take the width that the picture leaves.
        var words = Stack(card, 14).Grow();
        Text("UI/ShopScreen_Gems_Description", "body", words).Wrap = true;
        var ways = Row(words, 12);
        ways.ExpandWidth = true;
        Act("UI/Home_Quests", "button.info", ways, () => ViewCommandExecutor.ToQuests(true), "quest");
        Act("UI/Tabs_Battle", "button.info", ways, () => ViewCommandExecutor.ToCampaign(true, KalnBattle.CampaignType.Standard), "sword");
    }
}
