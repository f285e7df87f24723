/*
 * Turns short texts such as "gold:50 dust" into rewards for the player, or takes such things away.
 * Give and Take split the text at spaces and each entry at its colon, and stop with a message at
 * the first entry that does not fit. The other cheats here run through Do. After a change the data
 * is kept first, then the menus are refreshed.
 */
using System.Globalization;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Gives the player any reward that the content knows.</summary>
public sealed class DebugGoodsPanel : DebugPanel
{
    private static readonly (string Text, string Rewards)[] _usual =
    [
        ("Gold", "gold:100000"), ("Gems", "gems:5000"), ("Energy", "stamina:200"), ("Raid tickets", "raidTicket:50"), ("Summons", "summoningToken:50"), ("Dust", "dust:5000"),
        ("Tokens of return", "unitResetToken:5"),
    ];

    private string _wanted = "";

    public override string Name => "Goods";
    public override int Order => 13;
    public override bool IsThere => !IsInBattle && Local.Services.IsBelieved;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugButton("Add currencies", () =>
        {
            Give("gold:10000 gems:100");
            Menus.messagePopup.Get()!.Show("Added 10000 gold and 100 diamonds");
        }),
        .. _usual.Select(it => new DebugButton(it.Text, () => Give(it.Rewards))),
        new DebugButton("Upgrades", () => Give(string.Join(' ', UpgradesInUse.Select(id => $"{id}:20")))) { Note = "Twenty of each that heroes need for their rank." },
        new DebugButton("Fill the inventory", () => Do(() => Menus.Player.playerProgression.CheatFillInventory(null))) { Note = "Each item, and twenty of each upgrade and book." },
        new DebugInput("What else, such as gold:50 or the name of an item", () => _wanted, text => _wanted = text),
        new DebugButton("Give it", () => Give(_wanted)), new DebugButton("Take it", () => Take(_wanted)) { Note = "Resources and upgrades." },
        new DebugText(() => SelectableOfferInEditor.selectedProduct is { } offer ? $"Offer {offer.offerConfigId} ({offer.offerProductId}) in {SelectableOfferInEditor.selectedProductDisplayLocation}"
            : "Shift and the right mouse button pick an offer on any page, to be named here"),
        new DebugHeading("Attempts"), new DebugButton("Fresh attempts in campaigns", FillCampaigns), new DebugButton("Fill energy", () => Do(Menus.Player.staminaProgression.Cheat_RefillStamina)),
        new DebugButton("No energy", () => Do(() => Menus.viewCommandExecutor.Cheat_SetStamina(GameMode.Campaign, -Menus.Player.staminaProgression.GetCurrentAmount()))),
        new DebugButton("Videos again", () => Do(Menus.Player.adsProgression.CheatRefillAdViewTokens)),
    ];

    private void FillCampaigns() => Do(() =>
    {
        // The last index is included: if it is 2, the locations 0, 1 and 2 get fresh tokens.
        foreach (var campaign in Menus.Player.campaignProgressions.IterateOverAllCampaigns())
            for (var index = 0; index <= campaign.GetLastLocationIndexReached(); index++) campaign.CheatResetTokens(index);
    });

    private void Take(string what)
    {
        foreach (var one in what.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = one.Split(':');
            // NumberStyles.None lets only digits through, so "gold:50" means 50, while "gold",
            // "gold:", "gold:-5" and a number too large for an int all mean 1. As the amount can't
            // be negative, the minus sign below can't turn taking into giving.
            var amount = parts.Length > 1 && int.TryParse(parts[1], NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 1;
            // The reward is looked up only for its type, category and id. What is taken goes to
            // the executor as a negative amount.
            var reward = Menus.Player.LootProgression.GetReward(parts[0], amount);
            if (reward.Type == RewardType.Upgrade) Menus.viewCommandExecutor.Cheat_AddUpgrade(parts[0], -amount);
            else if (reward is { Type: RewardType.Resource, ResourceCategory: { } category }) Menus.viewCommandExecutor.Cheat_AddResource(category, reward.Id!, -amount);
            else
            {
                Menus.messagePopup.Get()!.Show($"'{parts[0]}' is nothing that can be taken.");
                return;
            }
        }
        // Nothing is left to change here. Do is called with an empty action to keep the data and
        // refresh once, after the last entry.
        Do(() => { });
    }

    private void Do(Action change)
    {
        change();
        Local.Keep();
        Menus.Refresh();
    }

    /// <summary>
    /// Goes through the unlocked heroes only and drops upgrades without an id. Distinct matters
    /// because the caller appends ":20" to each id: an upgrade that two heroes share would
    /// otherwise be given twice, 40 instead of 20. Without heroes the text is empty, and Give hands
    /// out nothing.
    /// </summary>
    private IEnumerable<string> UpgradesInUse => Menus.Player.UnitProgression.GetUnlockedUnits().SelectMany(hero => hero.GetUpgrades()).Select(it => it.UpgradeId).OfType<string>().Distinct();

    /// <param name="rewards">The rewards as they are written in drop tables, with spaces between them.</param>
    private void Give(string rewards)
    {
        var loot = Menus.Player.LootProgression;
        foreach (var one in rewards.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = one.Split(':');
            var reward = loot.GetReward(parts[0], parts.Length > 1 && int.TryParse(parts[1], NumberStyles.None, CultureInfo.InvariantCulture, out var amount) ? amount : 1);
            // Drop tables are refused like unknown ids, so each entry has to name a reward itself.
            if (reward.Type is RewardType.Unknown or RewardType.DropTable)
            {
                Menus.messagePopup.Get()!.Show($"'{parts[0]}' is nothing that can be given.");
                return;
            }
            loot.ProcessRewardLocally(reward, LootSource.Inbox);
        }
        Local.Keep();
        Menus.Refresh();
    }
}
