/*
 * Plays through the inbox as a player would, with taps in a simulated world, and checks both what
 * is shown and what the player then owns. Each test begins on a prepared inbox, and some add items
 * to the player's progression behind the open page, after which a refresh or a command brings them
 * into view. Amounts and counts are read before the taps and compared afterwards, since a prepared
 * player already owns something. Waits on the shared _world separate the steps, except where two
 * quick taps or two requests at once are the point.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class InboxScreenTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each case, so each inbox opens in a world of its own, which
    /// Dispose ends.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// One long visit to a full inbox, whose steps build on each other: the badge falls from 4 to
    /// 3, 2 and 0, and the letters from 7 to 6 and 0. A change to an early step shifts the numbers
    /// of all later ones.
    /// </summary>
    [Fact]
    public void LettersAreReadOneByOneAndThenTheRestAtOnce()
    {
        var menus = new InboxesPage().Begin(InboxesPage.Full);
        var (inbox, badges, resources) = (menus.Player.InboxProgression, menus.Player.ImprovementCalculator, menus.Player.resourceProgression);
        _world.Wait();
        Assert.Equal((4, 7), (badges.GetForInbox().amount, inbox.GetUserItemsCount(false)));
        var (gold, gems) = (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.gems));

        // A second tap comes before anything has moved.
        var claim = Taps.Buttons("UI/Inbox_Claim").First().RectTransform.OnScreen().Center;
        EventRouter.TapAt(claim);
        EventRouter.TapAt(claim);
        _world.Wait();
        // Two taps, one gift: the badge drops by one only, and the gold and gems of a single
        // letter arrive.
        Assert.Equal((gold + 25_000, gems + 120, 3), (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.gems), badges.GetForInbox().amount));

        // Who opens a letter has read it, unless there is still something in it.
        EventRouter.TapAt(SceneObject.FindAll<InboxWidget>()[2].RectTransform.OnScreen().Center);
        _world.Wait();
        Assert.Equal(3, badges.GetForInbox().amount);
        EventRouter.TapAt(SceneObject.FindAll<InboxWidget>()[1].RectTransform.OnScreen().Center);
        _world.Wait();
        Assert.Equal(2, badges.GetForInbox().amount);
        // Both can be read beside each other, until one is tapped again.
        var open = SceneObject.FindAll<OpenLetter>();
        Assert.Equal(2, open.Length);
        // The letter that should stay open is noted before the tap, because the widgets are
        // searched again afterwards and their order says nothing about which one was closed.
        var other = open[1].Letter;
        EventRouter.TapAt(open[0].GetInChildren<Localize>()[0].Label.RectTransform.OnScreen().Center);
        _world.Wait();
        Assert.Equal(other, Assert.Single(SceneObject.FindAll<OpenLetter>()).Letter);

        _world.Tap("UI/Inbox_ClaimAll");
        _world.Tap("UI/RewardPopup_Continue");
        // The gems are counted from the start, so 150 contains the 120 of the first letter and the
        // rest brought 30.
        Assert.Equal((gems + 150, 0), (resources.GetResourceAmount(ResourceType.gems), badges.GetForInbox().amount));
        Assert.Empty(Taps.Buttons("UI/Inbox_Claim"));
        // What was in them can still be seen, grey as the letters.
        Assert.NotEmpty(SceneObject.FindAll<InboxWidget>().SelectMany(it => it.GetInChildren<RewardWidget>()));

        _world.Tap("UI/Inbox_Delete");
        Assert.Equal(6, inbox.GetUserItemsCount(false));
        _world.Tap("UI/Inbox_DeleteRead");
        _world.TapLastAnswer();
        // The answer to the question removes the remaining six at once. The screen itself stays
        // open, with its button for deleting still there but no longer usable.
        Assert.Equal((0, false), (inbox.GetUserItemsCount(false), menus.inboxScreen.Get()!.IsHidden()));
        Assert.False(SceneObject.FindAll<Button>().Single(it => it.SceneObject.Name == "UI/Inbox_DeleteRead").Interactable);
    }

    /// <summary>Its bin comes to where the button was.</summary>
    [Fact]
    public void TheSecondOfTwoQuickTapsOnAPresentLeavesTheLetter()
    {
        Terms.Start(ContentTexts.Read(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!));
        var inbox = new InboxesPage().Begin(InboxesPage.Kinds).Player.InboxProgression;
        _world.Wait();
        // The place of the button is kept from before the first tap, so the second one lands on
        // the same spot whatever has moved there since.
        var (claim, letters) = (Taps.Buttons("UI/Inbox_Claim").First().RectTransform.OnScreen().Center, inbox.GetUserItemsCount(false));
        EventRouter.TapAt(claim);
        // Enough time for the letter to change under the finger, but much less than a wait. The
        // two taps on a full inbox have no step between them at all.
        _world.Step(0.2f);
        EventRouter.TapAt(claim);
        _world.Wait();
        Assert.Equal(letters, inbox.GetUserItemsCount(false));
    }

    /// <summary>
    /// Gives a second letter exactly the time of the first, so that time cannot decide and only the
    /// order of arrival is left.
    /// </summary>
    [Fact]
    public void OfLettersOfOneMomentTheLastStandsFirst()
    {
        var menus = new InboxesPage().Begin(InboxesPage.Letter);
        var inbox = menus.Player.InboxProgression;
        var later = InboxesPage.Info("upgrades", 0, "mail");
        later.createdAt = inbox.GetUserInboxItems().Single().createdAt;
        inbox.AddInboxItemLocallyIfNotExistent(later);
        menus.Refresh();
        _world.Wait();
        // Position decides what stands first, not the order in which the widgets are found: the
        // greatest Y is the top of the screen.
        var first = SceneObject.FindAll<InboxWidget>().MaxBy(it => it.RectTransform.OnScreen().Center.Y)!;
        Assert.Contains(first.GetInChildren<Localize>(), it => it.Term == "Letters/upgrades_title");
    }

    /// <summary>Not the names of words that nobody has written.</summary>
    [Fact]
    public void ADeliveryWithoutANameShowsOnlyWhatLiesInIt()
    {
        var menus = new InboxesPage().Begin(InboxesPage.Letter);
        ARewardedUserInboxItem[] nameless = [new SubscriptionClaimableInboxItem(), new HreEndConversionInboxItem(), new LegendaryEventEndConversionInboxItem()];
        foreach (var (i, item) in nameless.Index())
        {
            (item.id, item.createdAt) = (new($"delivery{i}"), TimeManager.ServerTimeUtc().ToMillisSince1970Long());
            item.rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "gems", amount = 10 }];
            menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(item);
        }
        menus.Refresh();
        _world.Wait();
        // The letter of the prepared page and the three deliveries make four. This comes first
        // because the search for unwanted names would also succeed if no delivery were shown.
        Assert.Equal(1 + nameless.Length, SceneObject.FindAll<InboxWidget>().Length);
        string[] named = ["Inbox_Subscription", "Inbox_HeroReleaseEvent", "Sender_LegendaryEvent"];
        Assert.DoesNotContain(SceneObject.FindAll<Localize>(), it => named.Any(name => it.Term?.Contains(name) == true));
    }

    /// <summary>Two who ask at once both go on, and nobody sees a delivery twice, nor loses one whose message had to make room for another.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhatCameMeanwhileIsHandedOverOnce(bool isReplaced)
    {
        var menus = new InboxesPage().Begin(InboxesPage.Letter);
        var inbox = menus.Player.InboxProgression;
        foreach (var id in (string[])["first", "second"])
            inbox.AddInboxItemLocallyIfNotExistent(new DelayedRewardsInboxItem
            {
                id = new(id), type = nameof(InboxItemType.delayedRewards), source = DelayedRewardsSource.CampaignEvent,
                rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "gems", amount = 10 }],
            });
        var (gems, after) = (menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems), 0);
        // Both requests are made before either message can be answered. Their callbacks share one
        // counter, which must stay at 0 while messages are open and reach 2 at the end.
        menus.viewCommandExecutor.ShowIfNeededInboxItems(() => after++);
        menus.viewCommandExecutor.ShowIfNeededInboxItems(() => after++);
        _world.Wait();
        // Here another message takes the place of the delivery's. Once it is confirmed and the
        // inbox opened, both deliveries must still be waiting, so the same two taps follow as in
        // the plain case.
        if (isReplaced)
        {
            menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/AfterDefeat_First");
            _world.Wait();
            _world.Tap("UI/UI_Message_Popup_Button_Okay");
            menus.viewCommandExecutor.ToInboxTab(true);
            _world.Wait();
        }
        Assert.Equal(0, after);
        for (var i = 0; i < 2; i++) _world.Tap("UI/UI_Message_Popup_Button_Okay");
        // Twice 10 gems, both callbacks called, and only the letter of the prepared page left. A
        // delivery handed over twice would raise the gems above 20, a lost one would leave them
        // below.
        Assert.Equal((gems + 20, 2, 1), (menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems), after, inbox.GetInboxItems().Count));
    }
}
