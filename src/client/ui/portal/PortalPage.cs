/*
 * Brings the portal's screens and popups into named states with made-up rewards, for display on a
 * debug page. Each state is an action on a MenuSystems; most begin with Open, which adds tokens
 * and goes to the portal's tab, and then start a popup. Reveal and List do the same for the
 * screens that present summoned rewards, and both use Convert for the result after known heroes
 * became shards. The debug controls change _summoned and _isEvent, which the buttons read when
 * pressed.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed class PortalPage : MenuPage
{
    public const string Gate = "Gate", Poor = "Poor", Ask = "Ask", Chances = "Chances", Chest = "Chest", Block = "Block", Precious = "Precious", Hero = "Hero", Thing = "Thing", Known = "Known", All = "All", One = "One",
        Extra = "Extra", Lacking = "Lacking", Soon = "Soon", More = "More", Event = "Event";

    /// <summary>
    /// Stands for a hero that the player did not have yet: Convert leaves this reward as it is and
    /// turns other heroes into shards.
    /// </summary>
    private static readonly Reward _hero = Reward.ForHero("mirelVindrel"), _shards = Reward.ForResource(ResourceCategory.Shards, "sarmaAlmoric", 5);

    /// <summary>
    /// Must come after _hero and _shards, because static fields are initialized in the order of the
    /// text and the list would otherwise hold nulls. The positions matter too: the states Thing and
    /// Known pick the book at index 2 and the known hero at index 4.
    /// </summary>
    private static readonly List<Reward> _ten =
    [
        _shards, Reward.ForUpgrade("upgDmgC001", 1), Reward.ForXpBook("xpBookRare", 1), _shards, Reward.ForHero("sarmaAlmoric"), _shards, Reward.ForXpBook("xpBookCommon", 1),
        Reward.ForUpgrade("upgHpC001", 1), _shards, _hero,
    ];

    private int _summoned = 10;
    private bool _isEvent;

    public override string Name => "portal";

    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Things that were summoned", 1, 30, () => _summoned, to => _summoned = to),
        new DebugToggle("At the portal of an event", () => _isEvent, to => _isEvent = to),
        new DebugButton("Summon them", () => Reveal(MadeUp.Menus, Summoned, 0, isOpen: false)), new DebugButton("Show all of them", () => List(MadeUp.Menus, Summoned)),
    ];

    /// <summary>
    /// Repeats the ten rewards as often as needed: a count of 23 gives the whole list twice and
    /// then its first three.
    /// </summary>
    private List<Reward> Summoned => [.. Enumerable.Range(0, _summoned).Select(i => _ten[i % _ten.Count])];

    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Gate, menus => Open(menus, 14)),
        (Poor, menus =>
        {
            // A player without tokens has summoned before, so that the certain hero of the first summon is gone.
            menus.Player.LootProgression.IncrementIndexOfHardcodedDrop(menus.Player.productsProgression.GetSummoningPortalMercyRoot("summoningPortal1")!);
            Open(menus, 0);
        }),
        (Ask, menus =>
        {
            // The event begins before the tab opens, so the portal is already shown with it
            // running.
            MadeUpPlayer.BeginLiveEvent(Player, "portalBoost");
            Open(menus, 14);
            menus.viewCommandExecutor.OpenSummoningPortal("summoningPortal10");
        }),
        (Chances, menus =>
        {
            Open(menus, 14);
            menus.viewCommandExecutor.ShowDropChancesPopupOfSummoningPortal("summoningPortal1", null, null);
        }),
        (Chest, menus =>
        {
            Open(menus, 14);
            menus.viewCommandExecutor.ShowDropChancesPopup(new ChestId("chestDaily"), new() { resourceType = ResourceType.gems, amount = 80 });
        }),
        (Block, menus => Reveal(menus, _ten, 3, isOpen: false)),
        (Precious, menus => Reveal(menus, [Reward.ForResource(ResourceType.globalCoins, 5)], 0, isOpen: false)),
        (Hero, menus => Reveal(menus, [_hero], 0, isOpen: true)),
        (Thing, menus => Reveal(menus, _ten, 2, isOpen: true)),
        (Known, menus => Reveal(menus, _ten, 4, isOpen: true)),
        (All, menus => List(menus, _ten)),
        (One, menus => List(menus, [_hero])),
        (Extra, menus =>
        {
            // The steps build on each other: the progress is set, the menus are refreshed, the
            // reward at index 0 is claimed, and only then is the popup opened that shows it.
            Open(menus, 30);
            menus.Player.TieredProgressRewardsProgression.CheatSetProgress(TieredProgressRewardInstances.SummoningProgressComponentUuid, 23);
            menus.Refresh();
            menus.Player.TieredProgressRewardsProgression.Claim(TieredProgressRewardInstances.SummoningProgressComponentUuid, 0, null);
            menus.viewCommandExecutor.ShowSummoningPortalRewardInspectionPopup();
        }),
        (Event, menus =>
        {
            Grow(16);
            MadeUpPlayer.BeginLiveEvent(Player, "season");
            MadeUpPlayer.BeginLiveEvent(Player, "specialPortal");
            // These tokens are a different resource from the three that Open adds, so the player
            // holds both kinds here.
            menus.Player.resourceProgression.AddResourceLocally(ResourceType.specialSummoningToken, 12, ignoreResourceCap: true);
            Open(menus, 3);
            menus.viewCommandExecutor.GoToSummoningPortalEventFromWhereToFindResourcePopup();
        }),
        ("Event, locked", menus =>
        {
            // Differs from the state Event in that the player is not raised by Grow and no season
            // runs. The second view is chosen directly, by its index 1.
            MadeUpPlayer.BeginLiveEvent(Player, "specialPortal");
            Open(menus, 3);
            menus.summoningPortal.Get()!.Choose(1);
        }),
        (Lacking, menus =>
        {
            Open(menus, 0);
            menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.summoningToken);
        }),
        (Soon, menus =>
        {
            Open(menus, 0);
            menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.loyaltyCurrency);
        }),
        (More, menus =>
        {
            Grow(9);
            Open(menus, 0);
            menus.viewCommandExecutor.ShowWhereToFindResourcePopup(ResourceCategory.Global, ResourceType.summoningToken.ToConfigString());
        }),
    ];

    /// <summary>
    /// Adds to what the player already has instead of setting a total, so 0 leaves the balance
    /// unchanged. Ignoring the cap lets the full number arrive.
    /// </summary>
    private void Open(MenuSystems menus, int tokens)
    {
        menus.Player.resourceProgression.AddResourceLocally(ResourceType.summoningToken, tokens, ignoreResourceCap: true);
        menus.viewCommandExecutor.ToStoreTab(SummoningPortalScreen.DisplayLocation);
    }

    /// <param name="seen">The number of blocks that are open already.</param>
    private void Reveal(MenuSystems menus, List<Reward> rewards, int seen, bool isOpen)
    {
        // The debug button can start a reveal while an earlier one is still showing, so that one
        // is hidden at once, without waiting for an animation.
        menus.summoningPortal3d.Try(static it => it.ImmediatelyHide());
        Open(menus, 4);
        var screen = menus.summoningPortal3d.Get()!;
        // The two lists match by position: the rewards as drawn, and the same ones after
        // conversion. For _ten, index 4 is a hero in the first and 20 shards in the second.
        screen.PrepareAndShowAsync(rewards.ConvertAll(ToPull), Convert(rewards).ConvertAll(ToPull), _isEvent, null);
        screen.JumpTo(seen, isOpen);
    }

    /// <summary>
    /// Shows the summary directly, without the reveal before it. The featured units are _hero and
    /// up to two heroes from the rewards, taken before conversion, so known heroes are included.
    /// The two callbacks do nothing.
    /// </summary>
    private void List(MenuSystems menus, List<Reward> rewards)
    {
        Open(menus, 4);
        menus.summoningSummary.Get()!.Show(
            new() { ResultBeforeHeroUnlockConversion = rewards, ResultAfterHeroUnlockConversion = Convert(rewards) },
            menus.Player.productsProgression.GetActiveSummoningPortalCosts("summoningPortal1")!, SummoningPortalAffordability.Affordable, 4, () => { }, () => { }, false, "summoningPortal1", false, featuredUnits: [_hero.Id!, .. rewards.Where(it => it.Type == RewardType.Hero).Select(it => it.Id!).Take(2)]);
    }

    /// <summary>
    /// Replaces each hero except _hero by 20 shards of that same hero and keeps the length and
    /// order, which the pairing in Reveal depends on.
    /// </summary>
    private static List<Reward> Convert(List<Reward> rewards) => rewards.ConvertAll(it => it.Type == RewardType.Hero && it != _hero ? Reward.ForResource(ResourceCategory.Shards, it.Id, 20) : it);

    /// <summary>
    /// Rewards without a rarity count as Common. A converted hero is a resource by now, so it gets
    /// a Resource block where the drawn one gets a Unit block.
    /// </summary>
    private static SummoningPortal3dScreen.SummoningPortalReward ToPull(Reward reward) =>
        new(reward, reward.GetRarity(null) ?? Rarity.Common, reward.Type == RewardType.Hero ? SummonBlockType.Unit : SummonBlockType.Resource);
}
