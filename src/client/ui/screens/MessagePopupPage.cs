/*
 * Offers sample message popups under fixed names, from a plain question to a long text that
 * scrolls. Each state is an action that opens its popup through the view command executor of the
 * menus it is given. The buttons made here close the generic popup again by the same executor. The
 * long text is put together by Chances each time its state is run.
 */
using KalnMeta;

namespace KalnClient;

public sealed class MessagePopupPage : MenuPage
{
    /// <summary>
    /// Both serve as names of states below, so changing one renames its state.
    /// </summary>
    public const string LongText = "A long text", Ways = "Two ways";

    /// <summary>
    /// The number of entries divides the chance of each rarity. With these seven, the first
    /// rarity's 52% gives 7.43% a line, and the second's 48 &gt;&gt; 1 = 24% gives 3.43%. Another
    /// entry lowers each share.
    /// </summary>
    private static readonly string[] _things =
        ["Upgrades for weapons", "Upgrades for armour", "Books of experience", "Shards of a hero whom you have", "Shards of a hero who is new", "Items for the first place", "Items for the other places"];

    public override string Name => "messagepopups";

    /// <summary>
    /// Nothing opens while the list is made, only when an action runs. The two states with a pair
    /// of buttons pass them in opposite order, green first or red first, and the long text passes
    /// none.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        ("A question", menus => menus.viewCommandExecutor.ShowMessagePopup("UI/Home_Quit", null, showCancel: true)),
        ("A hint", menus => menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/SyncPvp_Error_FailedToStartGame")),
        ("A price", menus => menus.viewCommandExecutor.ShowGenericMessagePopup(
            label => label.Show("UI/RewardPopup_Title"), label => label.Show("UI/BattlePreviewPopup_RaidHint"), null,
            GenericMessagePopup.ButtonConfig.TappableGreenButton(
                new() { ResourceType = ResourceType.gems, ResourceAmount = 250 }, label => label.Show("UI/QuestScreen_Claim"), menus.viewCommandExecutor.CloseGenericMessagePopup),
            GenericMessagePopup.ButtonConfig.TappableRedButton(null, label => label.Show("UI/BattleResult_Map"), menus.viewCommandExecutor.CloseGenericMessagePopup))),
        (Ways, menus => menus.viewCommandExecutor.ShowGenericMessagePopup(
            label => label.Show("UI/QuestsTitle"), label => KalnLocalization.Ui.Pvp_RatingChangeOnDefeat(label, -12), label => label.Show("UI/DownloadScreen_Downloading_Description"),
            GenericMessagePopup.ButtonConfig.TappableRedButton(null, label => label.Show("UI/Button_Cancel"), menus.viewCommandExecutor.CloseGenericMessagePopup),
            GenericMessagePopup.ButtonConfig.TappableGreenButton(null, label => label.Show("UI/Button_OK"), menus.viewCommandExecutor.CloseGenericMessagePopup))),
        (LongText, menus => menus.viewCommandExecutor.ShowGenericMessagePopup(label => label.Show("UI/QuestsTitle"), label => label.SetRawText(Chances))),
    ];

    /// <summary>The chances of a chest in a long text with several sizes and colours, which has to scroll.</summary>
    private static string Chances => string.Join("\n\n", (string[])
    [
        "<size=130%>What can be inside</size>",
        .. Enum.GetValues<ItemRarity>().Select((rarity, i) => (Name: $"{rarity}", Chance: i == 0 ? 52f : 48 >> i)).Select(it => string.Join("\n", _things.Select(thing => $"{thing}: <b>{it.Chance / _things.Length:0.00}%</b>")
            .Prepend($"<size=115%><style=Rarity_{it.Name}>{it.Name}</style>: {it.Chance}%</size>"))),
        "<size=80%>All numbers are rounded. What you have already counts as something of the same worth.</size>",
    ]);
}
