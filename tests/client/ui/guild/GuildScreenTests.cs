/*
 * Tests the guild pages, popups and chat as a player uses them, against a made-up server. Begin
 * opens a state of GuildsPage and hands out the page, the menus and the guild's progression. Tests
 * then tap buttons by their term, call Settle to have requests answered and shown, and compare the
 * progression with what the widgets say. Where an answer has to be late, missing or different,
 * MadeUp.Answer steps in between: a handler that returns null leaves the question to the usual
 * answer.
 */
using Engine;
using KalnCore;
using KalnMeta;
using Xunit;

namespace KalnClient.Tests;

public sealed class GuildScreenTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// The wait after opening gives the page time to build its widgets, so that a test can tap and
    /// read right away. The guild returned is the progression object, from which the current state
    /// has to be read again after changes.
    /// </summary>
    private (GuildsPage Page, MenuSystems Menus, IGuildProgression Guild) Begin(string state)
    {
        GuildsPage page = new();
        var menus = page.Begin(state);
        _world.Wait();
        return (page, menus, menus.Player.guildProgression);
    }

    /// <summary>
    /// Brings a request to its end: the services are updated and settled first, and only then does
    /// the world run for two seconds, in which the screens can take up the result. Checks of
    /// anything the server decides come after this, while checks of what is shown in the meantime
    /// come before it.
    /// </summary>
    private void Settle(GuildsPage page)
    {
        for (var i = 0; i < 3; i++) page.Player.Services.Update();
        page.Player.Services.Settle();
        _world.Wait(2);
    }

    /// <summary>
    /// The texts of all visible labels. Carriage returns are taken out so that texts can be
    /// compared as they are written here.
    /// </summary>
    private static IEnumerable<string> Words() => SceneObject.FindAll<TextLabel>().Where(label => label.ActiveAndEnabled).Select(label => label.Text.Replace("\r", ""));

    [Fact]
    public void WhoJoinsTalksWithTheGuildAndCanLeaveAgain()
    {
        var (page, menus, guild) = Begin(GuildsPage.Search);
        _world.Tap("UI/GuildsScreen_JoinBest");
        Settle(page);
        Assert.True(guild.IsInGuild());

        var chat = SceneObject.FindAll<GuildChatScreen>()[0];
        var list = chat.GetInChildren<ScrollRect>()[0];
        // 0 is the lower end of the list, so 0.6 is well up among older messages.
        list.NormalizedPosition = new(0, 0.6f);
        _world.Wait();
        // Sent with blanks around it and a typographic apostrophe, the message is expected below
        // without the blanks and with a plain one.
        chat.GetInChildren<InputField>()[0].Text = "  It\u2019s me  ";
        _world.Tap("UI/GuildsScreen_Chat_Send");
        Settle(page);
        // Whoever was reading earlier messages sees the own one, too.
        Assert.Equal(0, list.NormalizedPosition.Y, 0.01f);
        // The server's copy of it is the same message.
        Assert.Single(Words(), "It's me");
        // The player's own message does not count as unread.
        Assert.Equal(0, guild.GetUnconsumedChatMessageCount());

        _world.Tap("UI/GuildsScreen_Details");
        Settle(page);
        Assert.Equal(guild.GetCurrentGuildState()!.Members.Count, menus.guildDetails.Get()!.GetInChildren<GuildDetailsMemberElementWidget>().Count());
        // Leaving has to be confirmed, so the tap opens a question and the next line answers it.
        _world.Tap("UI/Guilds_LeaveGuildPopup_ConfirmButtonTitle");
        _world.TapLastAnswer();
        Settle(page);
        Assert.False(guild.IsInGuild());
        Assert.True(menus.guildDetails.Get()!.IsHidden());
        // The button for founding a guild is back, so the page shows its view for players without
        // one.
        Assert.NotEmpty(Taps.Buttons("UI/Guilds_FoundOwn"));
    }

    /// <summary>Whoever opens the page first has not heard of the guild yet.</summary>
    [Fact]
    public void GiftsAreToldAsSoonAsTheGuildIsThere()
    {
        var (page, menus, guild) = Begin(GuildsPage.Chat);
        // The handler below reads this variable whenever it is asked, so setting it later makes
        // the guild appear without another handler.
        var (member, isThere) = (guild.GetCurrentGuildState()!.Members.First(it => !it.IsMe), false);
        page.MadeUp.Answer<IGuildProgression>((asked, _) => asked switch
        {
            nameof(IGuildProgression.HasGuildState) when !isThere => false,
            nameof(IGuildProgression.GetNewGuildDonationsToMe) => new NewGuildDonationsToMe(menus.Player.UpgradeProgression.GetUpgrade("upgHpC001")!, new() { [member] = 2 }, 2),
            _ => null,
        });
        // Opening the page may already have set this mark, and with it the popup would not be
        // shown again.
        menus.GuildNews.GiftReceivedPopupShown = false;
        menus.guilds.Get()!.Show();
        _world.Wait();
        Assert.False(IsTold());
        isThere = true;
        // The popup has to come with this message alone; the page is not opened a second time.
        menus.guilds.Get()!.HandleOnGuildStateChanged(false);
        _world.Wait();
        Assert.True(IsTold());

        static bool IsTold() => SceneObject.FindAll<Localize>().Any(it => it.ActiveAndEnabled && it.Term == "UI/GuildsScreen_GiftsReceivedPopup_Title");
    }

    /// <summary>Nobody has to come back for it.</summary>
    [Fact]
    public void AGuildThatOnlyTheServerKnewOfIsThereAsSoonAsItTells()
    {
        var (page, menus, guild) = Begin(GuildsPage.Search);
        // The player joins for real and then the id and state are wiped from the player's own
        // data, which leaves the server as the only one that knows of the guild.
        var id = MadeUpPlayer.JoinGuild(page.Player).Id;
        var known = page.Player.Data.guilds;
        (known.guildId, known.guildState) = (null, null);
        menus.Refresh();
        // The id returns with the sync but the state does not, so the page has to fetch that
        // itself.
        known.guildId = id;
        GlobalEvents.GameStateSynced();
        Settle(page);
        Assert.Equal(id, guild.GetCurrentGuildState()?.Id);
        Assert.Contains(Words(), it => it == guild.GetCurrentGuildState()!.Name);
    }

    /// <summary>A message may open a chest with its only button.</summary>
    [Fact]
    public void WhoeverIsSentAwayAnswersFirstWhatHeIsReading()
    {
        var (_, menus, _) = Begin(GuildsPage.Members);
        var answers = 0;
        menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/UI_Message_Popup_Button_Okay", () => answers++);
        menus.viewCommandExecutor.ShowGotKickedOutPopup();
        _world.Wait();
        // The message opened first stays, and the news of being sent away waits behind it without
        // pressing its button.
        Assert.Equal((0, false), (answers, IsTold()));
        _world.TapLastAnswer();
        _world.Wait();
        Assert.Equal((1, true, true), (answers, IsTold(), menus.guildDetails.Get()!.IsHidden()));

        static bool IsTold() => SceneObject.FindAll<Localize>().Any(it => it.ActiveAndEnabled && it.Term == "UI/GuildsScreen_GotKickedOutPopup_Title");
    }

    /// <summary>Signs that mean something in the game's own texts are only signs in those of players.</summary>
    [Fact]
    public void WhatAGuildCallsItselfIsShownAsItStands()
    {
        // Contains markup, a term in brackets and a placeholder, each of which would change or
        // vanish if it were read as the game's own text.
        const string Name = "<b>[UI/Tabs_Home] {X}", Tag = "<i>", Description = "[UI/Tabs_Guild]<size=90>";
        var (_, menus, guild) = Begin(GuildsPage.Members);
        var state = guild.GetCurrentGuildState()!;
        (state.Name, state.Tag, state.Description) = (Name, Tag, Description);
        menus.viewCommandExecutor.ShowGuildDetailsPopup(guild.GetCurrentGuildId()!);
        _world.Wait();
        // Goes by the glyphs that are really drawn. The text of the label would contain the signs
        // even if they had been taken for markup.
        var seen = menus.guildDetails.Get()!.GetInChildren<TextLabel>().Select(label => string.Concat(label.Glyphs.Select(glyph => glyph.Text))).ToList();
        foreach (var text in (string[])[Name, Tag, Description]) Assert.Contains(text, seen);
    }

    /// <summary>Later news of the guild come without it.</summary>
    [Fact]
    public void AGuildKeepsItsPlaceWhileOneLooksAtIt()
    {
        var (page, menus, guild) = Begin(GuildsPage.Members);
        menus.viewCommandExecutor.ShowGuildDetailsPopup(guild.GetCurrentGuildId()!);
        Settle(page);
        Assert.DoesNotContain("-", Seen());
        // The state that arrives now has no rank, as the check below confirms, but the popup must
        // not fall back to showing "-" for it.
        guild.RefreshGuildState(null);
        Settle(page);
        Assert.Null(guild.GetCurrentGuildState()!.Rank);
        Assert.DoesNotContain("-", Seen());

        IEnumerable<string> Seen() => menus.guildDetails.Get()!.GetInChildren<TextLabel>().Select(label => label.Text);
    }

    [Fact]
    public void AFullGuildIsNotProposed()
    {
        var (page, _, _) = Begin(GuildsPage.Search);
        // Which guilds are listed depends on the player's level, so a fixed one is answered here.
        // Everything else that is asked gets null and thereby the usual answer.
        page.MadeUp.Answer<IPlayerProgression>((asked, _) => asked == nameof(IPlayerProgression.GetPowerLevel) ? new Level(20) : null);
        _world.Tap("UI/Guilds_Search");
        Settle(page);
        Assert.Contains("The Oakhold", Words());
        // It is full.
        Assert.DoesNotContain("Moss and Iron", Words());
    }

    /// <summary>Answers may overtake each other.</summary>
    [Theory, InlineData(0, 1), InlineData(1, 0)]
    public void OnlyWhatWasSearchedLastIsListed(int first, int second)
    {
        var (page, _, _) = Begin(GuildsPage.Search);
        // Collects the callback of each search instead of calling it, so that the test decides
        // when and in which order the answers arrive.
        List<(string Name, Action<List<DisplayableGuild>> Answer)> searches = [];
        page.MadeUp.Answer<IGuildProgression>((asked, given) =>
        {
            if (asked != nameof(IGuildProgression.ListGuilds)) return null;
            searches.Add(($"The {given[5]}", (Action<List<DisplayableGuild>>)given[4]!));
            // Says that the request has been dealt with but has no result. Null would pass it on
            // to the usual server, which would then answer, too.
            return Answers.None;
        });
        foreach (var name in (string[])["Oaks", "Reeds"])
        {
            SceneObject.FindAll<FindGuildWidget>().First(it => it.ActiveAndEnabled).GetInChildren<InputField>()[0].Text = name;
            _world.Tap("UI/Guilds_Search");
        }
        // With 1 before 0, the answer for "Reeds" comes first and the one for "Oaks" is late. It
        // belongs to an older search and must not replace the list.
        foreach (var i in (int[])[first, second])
        {
            searches[i].Answer([new() { Id = searches[i].Name, Name = searches[i].Name, MaxMembersAmount = 30 }]);
            _world.Wait();
        }
        // Leaves out all other words on the page, so that just the names from the two answers are
        // compared.
        Assert.Equal(["The Reeds"], Words().Intersect(["The Oaks", "The Reeds"]));
    }

    /// <summary>Behind a popup the page stands still.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void ASearchWithoutAnAnswerCanBeTriedAgain(bool isCovered)
    {
        var (page, menus, _) = Begin(GuildsPage.Search);
        // The search is accepted and its callback is never called.
        page.MadeUp.Answer<IGuildProgression>((asked, _) => asked == nameof(IGuildProgression.ListGuilds) ? Answers.None : null);
        _world.Tap("UI/Guilds_Search");
        // An inactive page gets no updates, so time spent waiting has to be noticed once it is
        // active again. The error is expected in both cases.
        menus.guilds.Get()!.SceneObject.SetActive(!isCovered);
        _world.Wait(20);
        menus.guilds.Get()!.SceneObject.SetActive(true);
        _world.Wait();
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/Guilds_Search_Error");
    }

    [Fact]
    public void OnlySignsThatTheGuildHasEarnedCanBeTaken()
    {
        var (page, menus, guild) = Begin(GuildsPage.Chat);
        var signs = guild.GetAllEmblems().ConvertAll(it => it.emblemId);
        // The third emblem is locked and all others are unlocked.
        page.MadeUp.Answer<IGuildProgression>((asked, given) => asked == nameof(IGuildProgression.IsEmblemUnlocked) ? !signs[2].Equals(given[0]) : null);
        // Tapping the second emblem takes it. Tapping the locked third one changes nothing, so
        // confirming gives back the first, which was selected at the start.
        foreach (var (tapped, taken) in ((int, int)[])[(1, 1), (2, 0)])
        {
            var chosen = "";
            menus.viewCommandExecutor.ShowEmblemPickerScreen(signs[0], it => chosen = it);
            _world.Wait();
            menus.emblemPicker.Get()!.GetInChildren<GuildEmblemWidget>()[tapped].GetInChildren<Button>()[0].Clicked.Send();
            _world.Tap("UI/Button_OK");
            Assert.Equal(signs[taken], chosen);
        }
    }

    [Fact]
    public void AFounderPaysOnceTheNameFitsAndLeadsTheGuild()
    {
        var (page, menus, guild) = Begin(GuildsPage.Found);
        var gold = menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold);
        var name = menus.guildCreate.Get()!.GetInChildren<InputField>()[0];
        // This name is refused before anything is sent: the popup stays open and no gold is taken.
        name.Text = "Us";
        _world.Tap("UI/GuildsScreen_Create_Found");
        Assert.False(menus.guildCreate.Get()!.IsHidden());
        Assert.Equal(gold, menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold));

        // Nobody else could see the rest of it.
        name.Text = "Silver\u202E Ford\uD83D\uDE00";
        _world.Tap("UI/GuildsScreen_Create_Found");
        Settle(page);
        Assert.True(menus.guildCreate.Get()!.IsHidden());
        // The sign that turns the writing direction and the emoji are gone from the name, while
        // the blank between the words is kept.
        Assert.Equal(("Silver Ford", GuildMemberRole.Leader), (guild.GetCurrentGuildState()!.Name, guild.GetMyGuildMember()!.role));
        // The price is taken once, in spite of the two taps on the button.
        Assert.Equal(gold - guild.GetCreateGuildCost(), menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold));
    }

    [Fact]
    public void WhoeverIsTakenMeanwhileFoundsNoGuild()
    {
        var (page, menus, _) = Begin(GuildsPage.Found);
        // The player gets into a guild by another way while the popup for founding one is open,
        // and the popup has to close by itself.
        MadeUpPlayer.JoinGuild(page.Player);
        Settle(page);
        Assert.True(menus.guildCreate.Get()!.IsHidden());
    }

    /// <summary>Each letter tells all pages of guilds that something may have changed.</summary>
    [Fact]
    public void LettersCloseNoGuildThatThePlayerLooksAt()
    {
        var (page, menus, _) = Begin(GuildsPage.Other);
        ((GuildProgression)page.Player.Progression.guildProgression).HandleOnAllInboxItemsUpdated();
        _world.Wait();
        Assert.False(menus.guildDetails.Get()!.IsHidden());
    }

    [Fact]
    public void AGuildThatIsHandedOverShowsOneLeader()
    {
        var (page, menus, guild) = Begin(GuildsPage.Promotion);
        menus.viewCommandExecutor.ShowGuildDetailsPopup(guild.GetCurrentGuildId()!);
        Settle(page);
        // Promoting a co-leader hands over the lead, so the player has to step down to co-leader
        // in the same move.
        menus.viewCommandExecutor.PromoteGuildMember(guild.GetCurrentGuildState()!.Members.Find(member => member.role == GuildMemberRole.CoLeader)!.UserId, null);
        Settle(page);
        Assert.Equal(GuildMemberRole.CoLeader, guild.GetMyGuildMember()!.role);
        // The rows of both members have to change, or two leaders would be listed or none.
        Assert.Single(menus.guildDetails.Get()!.GetInChildren<Localize>(), it => it.Term == "UI/Guilds_Roles_Leader");
    }

    [Fact]
    public void GiftsOfMembersCountUntilTheyAreTaken()
    {
        var (page, menus, guild) = Begin(GuildsPage.Chat);
        var (resources, popup) = (menus.Player.resourceProgression, menus.GuildCommunityRewardsPopup_.Get()!);
        int Credits() => resources.GetResourceAmount(ResourceType.guildCredits);
        var before = Credits();
        // Two open gifts of 20 and 30 and one of 400 that has already been taken. All three are
        // listed with their givers, but only 20 + 30 = 50 can still be claimed.
        foreach (var (amount, claimed) in ((int, bool)[])[(20, false), (30, false), (400, true)])
            page.Player.Data.inbox.AddItem(new GuildRewardClaimableInboxItem
            {
                id = new($"gift{amount}"), type = nameof(InboxItemType.guildRewardClaimable), ownerId = guild.GetMyGuildMember()!.UserId, claimed = claimed,
                rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "guildCredits", amount = amount }],
            });
        menus.viewCommandExecutor.ShowGuildCommunityRewardsPopup();
        _world.Wait();
        Assert.Equal(3, popup.GetInChildren<CommunityRewardSponsorWidget>().Length);
        Assert.Contains("50", popup.GetInChildren<TextLabel>().Select(it => it.Text));
        _world.Tap("UI/Inbox_ClaimAll");
        Assert.Equal(before + 50, Credits());
        Assert.Contains("0", popup.GetInChildren<TextLabel>().Select(it => it.Text));
        // A second tap finds nothing open and must not pay again.
        _world.Tap("UI/Inbox_ClaimAll");
        Assert.Equal(before + 50, Credits());
    }

    [Fact]
    public void OnlyWhoMayDoSoChangesRoles()
    {
        var (_, menus, guild) = Begin(GuildsPage.Member);
        _world.Tap("UI/GuildsScreen_EditMember_Promote");
        Assert.False(menus.guildRoleConfirmation.Get()!.IsHidden());

        // The player's own role is taken away while the question is open.
        guild.GetMyGuildMember()!.role = GuildMemberRole.Officer;
        _world.Tap("UI/Guilds_PromoteMemberPopup_ConfirmButtonTitle");
        _world.Wait();
        Assert.True(menus.guildRoleConfirmation.Get()!.IsHidden());
        Assert.NotEmpty(Taps.Buttons("UI/UI_Message_Popup_Button_Okay"));
        _world.TapLastAnswer();
        // Officers send nobody of their own rank away, and read why.
        var other = guild.GetCurrentGuildState()!.Members.Find(member => member is { IsMe: false, role: GuildMemberRole.Member })!;
        // Changes the member behind the popup directly. Show is called again so that the popup
        // takes up the new role.
        other.role = GuildMemberRole.Officer;
        menus.guildMemberEdit.Get()!.Show(other);
        _world.Tap("UI/GuildsScreen_EditMember_KickOut");
        // The flyout needs a moment to appear.
        _world.Wait(0.3f);
        Assert.Contains(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled && it.Text.Term == KalnLocalization.Guilds.MemberActionNoPermissionTooltip);
        other.role = GuildMemberRole.Member;
        menus.guildMemberEdit.Get()!.Show(other);
        _world.Tap("UI/GuildsScreen_EditMember_Promote");
        // An officer may not promote, so no question opens this time.
        Assert.True(menus.guildRoleConfirmation.Get()!.IsHidden());
        // They may still send a member away.
        _world.Tap("UI/GuildsScreen_EditMember_KickOut");
        Assert.False(menus.genericMessagePopup.Get()!.IsHidden());
    }

    /// <summary>
    /// Each row names the tapped button, the member's role before and the role the question offers.
    /// </summary>
    [Theory, InlineData("Promote", GuildMemberRole.Officer, GuildMemberRole.CoLeader), InlineData("Demote", GuildMemberRole.CoLeader, GuildMemberRole.Officer)]
    public void AMemberGetsNoOtherRoleThanTheQuestionNamed(string action, GuildMemberRole before, GuildMemberRole asked)
    {
        var (page, menus, guild) = Begin(GuildsPage.Member);
        var other = guild.GetCurrentGuildState()!.Members.Find(member => !member.IsMe)!;
        other.role = before;
        menus.guildMemberEdit.Get()!.Show(other);
        _world.Tap($"UI/GuildsScreen_EditMember_{action}");
        Assert.False(menus.guildRoleConfirmation.Get()!.IsHidden());

        // Another leader does the same while the question is open.
        other.role = asked;
        _world.Tap("UI/Guilds_PromoteMemberPopup_ConfirmButtonTitle");
        Settle(page);
        // The role stays as asked, the question closes and the popup of the member remains open
        // behind it.
        Assert.Equal((asked, true, false), (
            guild.GetCurrentGuildState()!.GetGuildMember(other.UserId)!.role, menus.guildRoleConfirmation.Get()!.IsHidden(), menus.guildMemberEdit.Get()!.IsHidden()));
    }

    [Theory, InlineData(GuildsPage.Promotion, true), InlineData(GuildsPage.Member, false)]
    public void WhoeverGivesTheGuildAwayIsWarned(string state, bool isWarned)
    {
        var (_, menus, _) = Begin(state);
        // The state Promotion opens with the question already there, while Member needs a tap to
        // get to it.
        if (state == GuildsPage.Member) _world.Tap("UI/GuildsScreen_EditMember_Promote");
        Assert.Equal((false, isWarned), (menus.guildRoleConfirmation.Get()!.IsHidden(), menus.guildRoleConfirmation.Get()!.GetInChildren<Localize>()
            .Any(it => it.Term == "UI/Guilds_PromoteMemberPopup_CoLeaderPromotionWarning" && it.SceneObject.ActiveInHierarchy)));
    }

    [Fact]
    public void OfficersAnswerWhoWantsToJoin()
    {
        var (page, menus, guild) = Begin(GuildsPage.Requests);
        // Kept for later: the count must grow by the one who is accepted, not by the one who is
        // rejected.
        var members = guild.GetCurrentGuildState()!.Members.Count;
        // In this state the rows of the popup are the requests to join, not the members.
        int Rows() => menus.guildDetails.Get()!.GetInChildren<GuildDetailsMemberElementWidget>().Count();
        Assert.Equal(4, Rows());
        _world.Tap("UI/GuildRequest_Accept");
        Settle(page);
        _world.Tap("UI/GuildRequest_Reject");
        Settle(page);
        // One of four was accepted and one rejected, so two are left, in the popup as well as in
        // the progression.
        Assert.Equal((2, 2), (Rows(), guild.GetPendingGuildJoinRequestsAmount()));
        guild.RefreshGuildState(null);
        Settle(page);
        Assert.Equal(members + 1, guild.GetCurrentGuildState()!.Members.Count);

        // The guild now has members + 1 members, so this limit makes it exactly full. Accepting
        // another has to end in a message, with the request still in the list.
        guild.GetCurrentGuildState()!.MaxMembersAmount = members + 1;
        _world.Tap("UI/GuildRequest_Accept");
        _world.Wait();
        Assert.NotEmpty(Taps.Buttons("UI/UI_Message_Popup_Button_Okay"));
        Assert.Equal(2, Rows());
    }

    /// <returns>Gives the answer to a request, which waits until then.</returns>
    /// <param name="place">Where the request has its callback.</param>
    private static Action<Error?> HoldBack(GuildsPage page, string request, int place, object result)
    {
        // Filled when the request is made. The returned function reads it when it is called, so it
        // can be handed out earlier, but calling it before the request fails. It may be called
        // more than once.
        Action<Error?>? answer = null;
        page.MadeUp.Answer<IGuildProgression>((asked, with) =>
        {
            if (asked != request) return null;
            answer = (Action<Error?>)with[place]!;
            return result;
        });
        return error => answer!(error);
    }

    [Fact]
    public void ALateAnswerLeavesWhatThePlayerLooksAtByThen()
    {
        var (page, menus, _) = Begin(GuildsPage.Chat);
        // The request returns true at once, while its callback, the third argument, is held back.
        var answer = HoldBack(page, nameof(IGuildProgression.CreateGiftRequest), 2, true);
        var popup = menus.applyUpgrade.Get()!;
        Look("upgHpC001");
        _world.Wait();
        _world.Tap("UI/Upgrade_Ask");
        // The same popup now shows another upgrade. The answer that follows belongs to the first
        // one and must not close it.
        Look("upgDmgC003");
        answer(null);
        _world.Wait();
        Assert.False(popup.IsHidden());

        void Look(string upgrade) =>
            popup.ShowNoUpgrade(menus.Player.UnitProgression.GetUnlockedUnits()[0], 0, () => { }, menus.Player.UpgradeProgression.GetUpgrade(upgrade), () => { }, () => { });
    }

    /// <summary>The wish is gone from the chat by then.</summary>
    [Fact]
    public void WhoseWishIsRefusedLateHearsOfIt()
    {
        var (page, menus, _) = Begin(GuildsPage.Chat);
        var (answer, told) = (HoldBack(page, nameof(IGuildProgression.CreateGiftRequest), 2, true), 0);
        menus.viewCommandExecutor.CreateGuildGiftRequest(RewardType.Upgrade, "upgHpC001", _ => told++);
        // Null stands for success, which opens no popup.
        answer(null);
        _world.Wait();
        Assert.False(menus.IsPopupOpen);
        // An error after that does open a message. The caller's callback has run once in total,
        // although two answers came.
        answer(new());
        _world.Wait();
        Assert.Equal((1, true), (told, menus.genericMessagePopup.Get()!.GetInChildren<Localize>().Any(it => it.Term == "UI/GuildsScreen_Chat_ChatGiftingRequestWidget_Refused")));
    }

    /// <summary>It covers no battle, and takes no question's place.</summary>
    [Fact]
    public void ALateRefusalWaitsForItsMoment()
    {
        var (page, menus, _) = Begin(GuildsPage.Chat);
        // LeaveGuild has its callback as the first argument. It returns Ok at once, and the
        // refusal comes later.
        var refuse = HoldBack(page, nameof(IGuildProgression.LeaveGuild), 0, LeaveGuildResult.Ok);
        menus.viewCommandExecutor.LeaveGuild();
        var (answers, popup) = (0, menus.genericMessagePopup.Get()!);
        // This question occupies the popup that the refusal would need.
        menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/AfterDefeat_First", () => answers++);
        refuse(new());
        _world.Wait();
        // The battle starts before the question is answered, so closing the question does not make
        // room for the refusal yet.
        RunningBattle.IsActive = true;
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.Equal((1, true), (answers, popup.IsHidden()));
        // The end of the battle is the moment it has waited for.
        KalnMainView.SetBattleNotRunning();
        _world.Wait();
        Assert.Contains(popup.GetInChildren<Localize>(), it => it.Term == KalnLocalization.Guilds.GuildDetailsPopup.LeavingServerErrorTerm);
    }

    [Fact]
    public void AMessageThatDoesNotGetThroughNeedNotBeWrittenAgain()
    {
        var (page, _, _) = Begin(GuildsPage.Chat);
        var field = SceneObject.FindAll<GuildChatScreen>()[0].GetInChildren<InputField>()[0];
        field.Text = "Hello";
        page.MadeUp.Server.Mood = ServerMood.Refuses;
        _world.Tap("UI/GuildsScreen_Chat_Send");
        // The field is emptied on sending, without waiting for the server. The text comes back
        // once the refusal has arrived.
        Assert.Equal("", field.Text);
        Settle(page);
        Assert.Equal("Hello", field.Text);
    }

    [Fact]
    public void MembersAskForUpgradesAndGiveThem()
    {
        const string Upgrade = "upgHpC001";
        var (page, menus, guild) = Begin(GuildsPage.Chat);
        menus.applyUpgrade.Get()!.ShowNoUpgrade(menus.Player.UnitProgression.GetUnlockedUnits()[0], 0, () => { }, menus.Player.UpgradeProgression.GetUpgrade(Upgrade), () => { }, () => { });
        _world.Wait();
        _world.Tap("UI/Upgrade_Ask");
        Settle(page);
        // The popup closes by itself when the request has gone through.
        Assert.True(menus.applyUpgrade.Get()!.IsHidden());
        var requests = guild.GetCurrentGuildState()!.GiftingRequests;
        Assert.Single(requests, it => it.Reward.id == Upgrade);
        Assert.Equal(requests.Count, SceneObject.FindAll<ChatGiftingRequestWidget>().Count(it => it.ActiveAndEnabled));
        // Nobody gives to themselves: the button of the own wish only says so.
        Assert.Equal(requests.Count, Taps.Buttons("UI/GuildsScreen_Chat_Give").Count());

        // Taken before giving, because the gift is checked by the sum over all requests and not by
        // looking for the one that received it.
        var (given, gold) = (requests.Sum(it => it.ReceivedAmount), menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold));
        // It opened where the new messages begin.
        SceneObject.FindAll<GuildChatScreen>().First().ScrollToBottom();
        _world.Wait();
        // Picks a wish that may still be served. The last button could belong to the player's own
        // wish, which takes no gift.
        EventRouter.TapAt(Taps.Buttons("UI/GuildsScreen_Chat_Give").Last(it => it.GetInParents<ChatGiftingRequestWidget>()!.CanDonate()).RectTransform.OnScreen().Center);
        _world.Wait(0.2f);
        // Thanks are shown before the server has settled the gift.
        Assert.Contains(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled && it.Text.Term == "UI/GuildsScreen_Chat_ChatGiftingRequestWidget_Thanks");
        Settle(page);
        Assert.Equal(given + 1, guild.GetCurrentGuildState()!.GiftingRequests.Sum(it => it.ReceivedAmount));
        Assert.True(menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold) > gold);

        // A new message pushes no button away from under the pointer, and is shown once that has left.
        var chat = SceneObject.FindAll<GuildChatScreen>().First();
        chat.ScrollToBottom();
        _world.Wait();
        var (give, member) = (Taps.Buttons("UI/GuildsScreen_Chat_Give").Last().RectTransform, guild.GetMyGuildMember()!);
        // The place of the button before the message arrives is what both checks below compare
        // with.
        var at = give.OnScreen().Center;
        Devices.MovePointer(at);
        _world.Wait();
        chat.HandleOnGuildChatMessageReceived(new GuildChatMessage(99_999, GuildEventType.Chat, TimeManager.ServerTimeUtc(), GuildChatUser.FromGuildMember(member), null, "Hello"));
        _world.Wait();
        // While the pointer rests on the button, the list holds still.
        Assert.Equal(at.Y, give.OnScreen().Center.Y, 0.01f);
        Devices.MovePointer(default);
        _world.Wait();
        // Once the pointer is gone the message is added at the bottom and pushes the button up; a
        // greater Y is higher.
        Assert.True(give.OnScreen().Center.Y > at.Y);
    }

    [Fact]
    public void AViewThatIsNotOpenYetSaysSoAndLeavesTheChatAsItIs()
    {
        var (page, menus, _) = Begin(GuildsPage.Chat);
        // Locks the guild's quests, and the refresh below lets the page take this up.
        RefusalTests.Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedGuildQuests), false);
        menus.Refresh();
        var chat = SceneObject.FindAll<GuildChatScreen>()[0];
        chat.ScrollToBottom();
        _world.Wait();
        var (list, tab) = (chat.GetInChildren<ScrollRect>()[0], Taps.Buttons("UI/GuildsScreen_Tab_Quests").First());
        // Remembered to show that tapping the locked tab does not scroll the chat.
        var place = list.Content.AnchoredPosition;
        EventRouter.TapAt(tab.RectTransform.OnScreen().Center);
        _world.Wait(0.1f);
        var told = Assert.Single(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled && it.Text.Term == "UI/ComingSoon");
        // The flyout stands over the tab that was tapped, to within one unit.
        Assert.Equal(tab.RectTransform.OnScreen().Center.X, told.RectTransform.OnScreen().Center.X, 1f);
        Assert.Equal((true, place), (chat.ActiveAndEnabled, list.Content.AnchoredPosition));
    }

    [Fact]
    public void WarsThatNoServerHasOpenedYetNameNoPowerThatWouldOpenThem()
    {
        var (page, menus, _) = Begin(GuildsPage.Chat);
        // Both questions are answered with no, whether the wars are enabled and whether the player
        // has unlocked them. Others get the usual answer.
        page.MadeUp.Answer<IFeatureUnlocker>((asked, _) => asked is nameof(IFeatureUnlocker.IsGuildWarEnabled) or nameof(IFeatureUnlocker.HasUnlockedGuildWar) ? false : null);
        menus.Refresh();
        _world.Wait();
        _world.Tap("UI/GameMode_Screen_GuildWars_Title");
        Assert.Single(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled && it.Text.Term == "UI/ComingSoon");
        // The button itself carries the same words as the flyout, in place of a condition for
        // unlocking.
        Assert.Single(SceneObject.FindAll<GuildWarsButton>()[0].GetInChildren<Localize>(), it => it.Term == "UI/ComingSoon");
    }

    [Fact]
    public void TheChatGoesOnWhenAGuildIsNoLongerSuspended()
    {
        var (_, menus, guild) = Begin(GuildsPage.Chat);
        _world.Wait(2);
        var (chat, state) = (SceneObject.FindAll<GuildChatScreen>()[0], guild.GetCurrentGuildState()!);
        var other = GuildChatUser.FromGuildMember(state.Members.Find(it => !it.IsMe)!);
        // One message comes while the guild is suspended and one after that. The check is for the
        // second, which would be missing if the chat had stopped listening for good.
        foreach (var isSuspended in (bool[])[true, false])
        {
            state.IsSuspended = isSuspended;
            menus.guilds.Get()!.HandleOnGuildStateChanged(false);
            chat.HandleOnGuildChatMessageReceived(new GuildChatMessage(isSuspended ? 99_998 : 99_999, GuildEventType.Chat, TimeManager.ServerTimeUtc(), other, null, isSuspended ? "Meanwhile" : "Afterwards"));
            _world.Wait(2);
        }
        Assert.Contains(chat.GetInChildren<TextLabel>(), it => it.Text.Contains("Afterwards", StringComparison.Ordinal));
    }

    [Fact]
    public void WhoeverLooksAtTheGuildsQuestsGoesOnReadingTheChatAfterwards()
    {
        var (_, menus, guild) = Begin(GuildsPage.Chat);
        var (chat, now) = (SceneObject.FindAll<GuildChatScreen>()[0], TimeManager.ServerTimeUtc());
        var other = GuildChatUser.FromGuildMember(guild.GetCurrentGuildState()!.Members.Find(it => !it.IsMe)!);
        // Thirty messages, from 100 to 71 minutes old in rising order, make the list long enough
        // to stand in the middle of it.
        for (var i = 0; i < 30; i++) chat.HandleOnGuildChatMessageReceived(new GuildChatMessage(1_000 + i, GuildEventType.Chat, now.AddMinutes(i - 100), other, null, $"Message {i}"));
        _world.Wait(3);
        var list = chat.GetInChildren<ScrollRect>()[0];
        list.NormalizedPosition = new(0, 0.5f);
        _world.Wait();
        // The position of the content is compared rather than the normalized one, so the smallest
        // shift would be noticed.
        var place = list.Content.AnchoredPosition;
        _world.Tap("UI/GuildsScreen_Tab_Quests");
        _world.Tap("UI/GuildsScreen_Tab_Chat");
        // Changing between the tabs of the page keeps the place.
        Assert.Equal(place, list.Content.AnchoredPosition);
        // Whoever comes back to the page wants to see what is new.
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat);
        _world.Wait();
        // Coming back from another page goes to the newest message at the lower end instead.
        Assert.Equal(0, list.NormalizedPosition.Y, 0.01f);
    }

    /// <summary>Nobody is sent to a guild that would not take them.</summary>
    [Fact]
    public void GuildsAreSuggestedToThoseWhoCanJoin()
    {
        GuildsPage page = new();
        page.Begin(GuildsPage.Search);
        // Begin of this class is not used because the level has to change before the page has had
        // time to run.
        RefusalTests.Change<IPlayerProgression>(page, nameof(IPlayerProgression.GetPowerLevel), new Level(2));
        _world.Wait();
        Taps.Buttons("UI/Guilds_Search").First().Clicked.Send();
        page.Player.Services.Settle();
        _world.Wait();
        // The level of a guild is read as the last visible label of its row that is a whole
        // number.
        var levels = SceneObject.FindAll<GuildElementWidget>().Where(it => it.ActiveAndEnabled).Select(it => int.Parse(it.GetInChildren<TextLabel>().Last(label => label.ActiveAndEnabled && int.TryParse(label.Text, out _)).Text)).ToList();
        // Without this the check below would pass on an empty list.
        Assert.NotEmpty(levels);
        Assert.All(levels, level => Assert.InRange(level, 1, 2));
    }

    /// <summary>Also when the player asks, takes it back or is refused while the list is open.</summary>
    [Fact]
    public void TheListOfGuildsTellsWhoWasAsked()
    {
        GuildsPage page = new();
        var menus = page.Begin(GuildsPage.Search);
        page.Player.Services.Settle();
        _world.Wait();
        const string Guild = "brokencompass";
        // The count is taken after each step: at the start, after asking, after taking it back,
        // and after asking again and being refused.
        List<int> seen = [CountAsked()];
        menus.viewCommandExecutor.RequestToJoinGuild(Guild);
        seen.Add(CountAsked());
        menus.viewCommandExecutor.CancelJoinGuildRequest(Guild);
        seen.Add(CountAsked());
        menus.viewCommandExecutor.RequestToJoinGuild(Guild);
        // The refusal reaches the player as an event from the server. The second request is not
        // counted on its own, so the last 0 stands for asking and refusal together.
        menus.Player.guildProgression.OnGuildJoinRequestRejectedUserEvent(
            new() { guildId = Guild, userId = page.Player.Services.GetUserId(), rejectedOn = TimeManager.ServerTimeUtc().ToMillisSince1970Long() });
        seen.Add(CountAsked());
        Assert.Equal([0, 1, 0, 0], seen);

        static int CountAsked() => SceneObject.FindAll<Localize>().Count(it => it.ActiveAndEnabled && it.Term == "UI/GuildRequest_JoinCriteria_Asked");
    }
}
