/*
 * Tests the guild data without a server or other services: what survives saving and loading, what
 * a reset or an older saved state does to it, how many chat messages are kept, and which role
 * rules over which. The tests build a GuildState with the Guild helper and either question its
 * members directly or put it into a GuildProgressionData. No state is shared, since the helper
 * builds a new guild on each call.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class GuildDataTests
{
    /// <summary>
    /// User ids are the member count before the adding, so they run "0", "1" and so on. The first
    /// member alone is added as the player, which is why Me() finds "0".
    /// </summary>
    private static GuildState Guild(params GuildMemberRole[] roles)
    {
        GuildState guild = new() { Id = "g", MaxMembersAmount = 30 };
        foreach (GuildMemberRole role in roles) guild.AddGuildMember($"{guild.Members.Count}", "n", "a", "f", 3, role, guild.Members.Count == 0, DateTime.UnixEpoch, []);
        return guild;
    }

    [Fact]
    public void TheGuildIsSavedAndLoadedAgain()
    {
        GuildProgressionData data = new() { GuildState = Guild(GuildMemberRole.Leader, GuildMemberRole.Member), freeGuildJoinCounter = 2 };
        data.GuildState.SetCountryCode("de");
        data.GuildState.AddGiftingRequest(RewardType.Upgrade, "u", 6, 4, "r", "0", 5, [new("1", 9)]);
        data.GuildState.Quests.Add(new() { id = new("q"), participationPosition = 3 });
        data.SetChatMessageSeen("g", 12);
        data.AddChatMessage(new(1, GuildEventType.Chat, default, null, null, "x"));

        GuildProgressionData loaded = SavedDataJson.Deserialize<GuildProgressionData>(SavedDataJson.Serialize(data))!;
        Assert.Equal(("g", 2, data.lastJoinedAt), (loaded.GuildId, loaded.FreeGuildJoinCounter, loaded.LastJoinedAt));
        // Two missing join times would also pass as equal above, so this proves that there was one
        // to save.
        Assert.NotNull(loaded.LastJoinedAt);
        // The seen mark belongs to one guild: 12 is covered, 13 is still new, and a guild without
        // a mark has seen nothing.
        Assert.True(loaded.IsChatMessageSeen("g", 12) && !loaded.IsChatMessageSeen("g", 13) && !loaded.IsChatMessageSeen("other", 1));
        // The message added before saving does not come back, as the chat is not part of the saved
        // data.
        Assert.Empty(loaded.GetAllChatMessages());
        GuildState guild = loaded.GuildState!;
        Assert.Equal(["0", "1"], guild.Members.Select(member => member.UserId));
        Assert.Equal(("de", new AvatarData("a", "f"), "0"), (guild.CountryCode, guild.Members[1].avatar, guild.Me()!.UserId));
        Assert.Equal((4, 9), (guild.GetGiftingRequest("r")!.ReceivedAmount, guild.GiftingRequests.Single().Donations.Single().donatedAt));
        Assert.Equal(3, guild.Quests.Single().GetParticipationPosition());
    }

    [Fact]
    public void AGuildThatRemovedThePlayerDoesNotComeBackWithAnOlderState()
    {
        GuildProgressionData data = new() { GuildState = Guild(GuildMemberRole.Member), joinRequests = [new()] };
        data.Reset(maybeWasKicked: true);
        // The second reset finds no guild any more and must still keep the kicked mark and the
        // join request.
        data.Reset(maybeWasKicked: true);
        Assert.True(data.WasKicked && data.joinRequests.Count == 1);
        // This state still names the guild that was lost, so the guild is refused while the join
        // time is taken over.
        data.Init(new() { guildId = "g", lastJoinedAt = 8 });
        Assert.Equal((null, 8L), (data.GuildId, data.LastJoinedAt));
        data.GuildState = Guild(GuildMemberRole.Member);
        data.Init(new() { guildId = "h" });
        Assert.Equal("h", data.GuildId);
    }

    /// <summary>Nobody rules over those who stand as high, and officers only throw members out.</summary>
    [Theory]
    [InlineData(GuildMemberRole.Leader, GuildMemberRole.CoLeader, true, true)]
    [InlineData(GuildMemberRole.CoLeader, GuildMemberRole.Officer, true, true)]
    [InlineData(GuildMemberRole.CoLeader, GuildMemberRole.CoLeader, false, false)]
    [InlineData(GuildMemberRole.CoLeader, GuildMemberRole.Leader, false, false)]
    [InlineData(GuildMemberRole.Officer, GuildMemberRole.Member, false, true)]
    [InlineData(GuildMemberRole.Officer, GuildMemberRole.Officer, false, false)]
    [InlineData(GuildMemberRole.Member, GuildMemberRole.Member, false, false)]
    public void TheRoleDecidesWhoRulesOverWhom(GuildMemberRole own, GuildMemberRole other, bool changesRole, bool throwsOut)
    {
        List<GuildMember> members = Guild(own, other).Members;
        // Promoting and demoting share one expected value; throwing out has its own, because an
        // officer may do that to a member without being able to change roles.
        Assert.Equal(
            (changesRole, changesRole, throwsOut),
            (members[0].AllowedToPromoteAnotherGuildMember(members[1]), members[0].AllowedToDemoteAnotherGuildMember(members[1]), members[0].AllowedToKickoutAnotherGuildMember(members[1])));
    }

    [Fact]
    public void TheChatKeepsTheNewestMessages()
    {
        GuildProgressionData data = new();
        bool Add(long id) => data.AddChatMessage(new(id, GuildEventType.Chat, default, null, null, null));
        // Fills the chat backwards from 205 to 6, exactly 200 messages, so the sorted result
        // cannot come from the order of arrival.
        for (int id = 205; id > 5; id--) Add(id);
        Assert.False(Add(7));
        // Message 206 pushes out 6. Message 2 is new and reported as added, yet it is older than
        // the 200 that stay, 7 to 206.
        Assert.True(Add(206) && Add(2));
        Assert.Equal(Enumerable.Range(7, 200), data.GetAllChatMessages().Select(message => (int)message.EventId));
    }

    [Fact]
    public void MembersAreRaisedAndLoweredByThoseAboveThem()
    {
        GuildState guild = Guild(GuildMemberRole.Leader, GuildMemberRole.CoLeader, GuildMemberRole.Officer, GuildMemberRole.Member);
        var (leader, coLeader, officer, member) = (guild.Members[0], guild.Members[1], guild.Members[2], guild.Members[3]);
        Assert.Equal((GuildMemberRole.Leader, GuildMemberRole.Officer), (leader.CanPromoteOtherGuildMemberTo(coLeader), leader.CanDemoteOtherGuildMemberTo(coLeader)));
        Assert.Equal((GuildMemberRole.CoLeader, null), (coLeader.CanPromoteOtherGuildMemberTo(officer), coLeader.CanPromoteOtherGuildMemberTo(leader)));
        Assert.Equal((null, true), (officer.CanPromoteOtherGuildMemberTo(member), officer.AllowedToKickoutAnotherGuildMember(member)));
        // The first three include the officer himself, so he cannot throw himself out either.
        Assert.DoesNotContain(guild.Members.Take(3), officer.AllowedToKickoutAnotherGuildMember);
        Assert.Equal((null, null, null), (officer.CanDemoteOtherGuildMemberTo(coLeader), leader.CanDemoteOtherGuildMemberTo(member), leader.GetPossiblePromotion()));
        Assert.Equal([true, true, true, false], guild.Members.Select(it => it.AllowedToHandleGuildJoinRequests()));
        // Naming a new leader lowers the old one to co-leader, so the guild keeps a single leader;
        // the order of the list stays.
        Assert.True(guild.SetGuildMemberRole("1", GuildMemberRole.Leader));
        Assert.Equal([GuildMemberRole.CoLeader, GuildMemberRole.Leader, GuildMemberRole.Officer, GuildMemberRole.Member], guild.Members.Select(it => it.role));
    }

    [Fact]
    public void AMemberIsRemovedOnceAndItsBuffsAreCounted()
    {
        GuildState guild = Guild(GuildMemberRole.Leader, GuildMemberRole.Member);
        // Empty and missing names are skipped, which leaves "a" twice and "b" once.
        foreach (string? buff in (string?[])["a", "b", "a", "", null]) guild.Members[1].AddBuffContribution(buff);
        Assert.Equal([("a", 2), ("b", 1)], guild.Members[1].seasonBuffContributions!.Select(it => (it.Key, it.Value)));
        Assert.Equal((true, false, 1), (guild.RemoveGuildMember("1"), guild.RemoveGuildMember("1"), guild.Members.Count));
    }
}
