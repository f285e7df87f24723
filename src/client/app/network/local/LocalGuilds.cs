/*
 * Answers the game's guild requests locally, with the membership kept in GuildMemory and the other
 * members acted out by GuildLife. Answer first handles requests that work without a guild; for the
 * rest it brings the player's guild up to the present, changes the memory and stores it with Keep.
 * Requests that break a rule end in a LocalRefusal. CatchUp moves things on without a request: it
 * decides due applications and lets members act. Joining, founding and being accepted meet in
 * Enter, which must store the memory before GetOwn can find the guild. Start fills the memory from
 * saved progress if there is none.
 */
using System.Text;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Guilds with made-up members, whose actions follow from the guild and the time.</summary>
public sealed class LocalGuilds : ILocalFeature
{
    private const string ApplicationsKey = "guildApplications", Full = "guild_is_full", NotAllowed = "not_allowed";
    internal const string NotMember = "not_guild_member";
    private const int MostFound = 20, TagLength = 3, MostLetters = 1000, SecondsBetweenLooks = 60;

    /// <summary>The days of chat that already exist when the player joins a guild.</summary>
    private const double DaysBefore = 1.5;

    /// <param name="until">The time by which the application will be decided.</param>
    private sealed record Application(string guildId, long createdOn, long until);

    public IReadOnlyList<string> Events =>
    [
        "LIST_GUILDS", "VIEW_GUILD_2", "CREATE_GUILD", "JOIN_GUILD", "GET_GUILD_STATE", "EDIT_GUILD_2", "KICK_GUILD_MEMBER_2", "SET_GUILD_MEMBER_ROLE", "LEAVE_GUILD", "DISBAND_GUILD", "APPLY_TO_GUILD",
        "CANCEL_GUILD_JOIN_REQUEST", "GET_JOIN_GUILD_REQUESTS", "ACCEPT_GUILD_JOIN_REQUEST", "REJECT_GUILD_JOIN_REQUEST", "SEND_GUILD_CHAT_MESSAGE_2", "GUILD_CREATE_GIFT_REQUEST", "GUILD_DONATE_TO_GIFT_REQUEST",
        "CLAIM_GUILD_LEVEL_UP", "CLAIM_GUILD_QUEST", "FETCH_QUEST_PARTICIPANTS", "PURCHASE_OFFER_PRODUCT",
    ];

    /// <summary>
    /// Requests that don't need a membership return from the first switch. The others share one
    /// frame: look up the guild, let its life go on to the present, apply the change, store the
    /// memory, build the answer. A case that breaks out of the second switch is stored; one that
    /// returns or throws has to take care of itself.
    /// </summary>
    public object? Answer(string type, JObject data, LocalContext context)
    {
        var guildId = (string?)data["guildId"];
        switch (type)
        {
            case "LIST_GUILDS": return new ListGuildsResponseDto { guilds = List(data, context) };
            case "VIEW_GUILD_2":
                var seen = LocalGuild.Find(context, guildId, (string?)data["guildTag"]) ?? throw new LocalRefusal("no_such_guild");
                return new ViewGuildResponseDto { guild = seen.ToState(), extension = seen.ToExtension() };
            case "CREATE_GUILD":
                // The player may have been accepted by a guild while he was founding his own.
                if (LocalGuild.GetOwn(context) != null) throw new LocalRefusal(NotAllowed);
                return Found(data, context);
            case "JOIN_GUILD":
                if (LocalGuild.Find(context, guildId) is not { } joined) throw new LocalRefusal("no_such_guild");
                // A guild with a memory is one the player is already in, so a repeated request
                // skips the checks and the greeting and just gets the state again.
                if (joined.Memory == null)
                {
                    if (joined.JoinType != GuildJoinType.AUTO_ACCEPT) throw new LocalRefusal(NotAllowed);
                    if (joined.IsFull) throw new LocalRefusal(Full);
                    Enter(context, joined.Remember(GuildMemberRole.Member));
                }
                return GetState(context);
            case "APPLY_TO_GUILD":
                // Only notes the application. Decide settles it later, once its time has come, and
                // tells the player through his inbox.
                Apply(context, guildId);
                return null;
            case "CANCEL_GUILD_JOIN_REQUEST":
                context.Set(ApplicationsKey, GetApplications(context).FindAll(application => application.guildId != guildId));
                return null;
            case "PURCHASE_OFFER_PRODUCT":
                if (LocalGuild.GetOwn(context) is { } own) new GuildPurchases(context, own).Hear((string?)data["id"] ?? "");
                return null;
        }

        // All other events concern the player's own guild.
        if (LocalGuild.GetOwn(context) is not { Memory: { } memory } guild || guildId != null && guildId != guild.Id) throw new LocalRefusal(NotMember);
        GuildLife life = new(context, guild);
        // Has to be read before GoOn, which can push events itself. A donation hands this number
        // to GetState, so that everything pushed from here on still counts as unheard by the game.
        var heardUntil = context.GetLastNumber(ChannelType.guild);
        life.GoOn();
        object? answer = null;
        // GET_GUILD_STATE matches no case if the game knows no additional experience. It then
        // merely passes through to the shared end, where the memory is stored and the state is
        // returned.
        switch (type)
        {
            // The player's game can know more experience only through a developer's cheat.
            case "GET_GUILD_STATE" when context.Save.guilds.guildState is { } known && known.Id == guild.Id && known.Xp > memory.xp: guild.Grow(known.Xp - memory.xp, context.Now.ToMillisSince1970Long()); break;
            case "EDIT_GUILD_2":
                Need(memory, GuildMemberRole.CoLeader);
                Edit(memory, data);
                // An open guild keeps nobody waiting, so those who applied while it was closed are
                // let in as soon as the setting changes.
                if (memory.joinType == GuildJoinType.AUTO_ACCEPT) life.LetIn();
                break;
            case "LEAVE_GUILD" or "DISBAND_GUILD":
                // The leader has to pass on his role before he can leave other members.
                if (memory.role == GuildMemberRole.Leader && guild.Members.Count > 0) throw new LocalRefusal(NotAllowed);
                // Members doesn't contain the player, so a count of 0 means that he was alone and
                // leaves the guild empty. This case returns instead of breaking because the Keep
                // after the switch would store the membership that has just ended.
                memory.Leave(context, isEmpty: guild.Members.Count == 0);
                var war = WarMemory.Read(context);
                war.hasLeft = true;
                war.Keep(context);
                return null;
            // The player needs no particular role for this, only a higher one than the member has.
            // GetLower checks that inside Dismiss.
            case "KICK_GUILD_MEMBER_2": Dismiss(context, guild, (string?)data["userIdToKick"]); break;
            case "SET_GUILD_MEMBER_ROLE": SetRole(context, guild, (string?)data["userId"], GuildMemberRoleExtensions.Parse((string?)data["role"])); break;
            case "GET_JOIN_GUILD_REQUESTS":
                Need(memory, GuildMemberRole.Officer);
                answer = new GetJoinGuildRequestResponseDto { joinRequests = [.. memory.applicants.Select(applicant => ToEntry(context, guild, applicant)).OfType<JoinGuildRequestEntryDto>()] };
                break;
            case "ACCEPT_GUILD_JOIN_REQUEST":
                // Checked before the applicant is taken off the list, so that he is still waiting
                // when a place becomes free.
                if (guild.IsFull) throw new LocalRefusal(Full);
                var accepted = GetApplicant(memory, data);
                memory.applicants.Remove(accepted);
                // If the applicant can't be found among the neighbours, nobody joins, but the
                // break still leads to Keep, so his request is gone for good.
                if (LocalNeighbour.Find(context, accepted.userId) is not { } newcomer) break;
                life.Join(newcomer, context.Now.ToMillisSince1970Long());
                life.SaySoon("welcome", null, newcomer.Name);
                break;
            case "REJECT_GUILD_JOIN_REQUEST":
                var rejected = GetApplicant(memory, data);
                memory.applicants.Remove(rejected);
                // The rejected applicant is noted in the same list as dismissed members, and the
                // vacancy starts anew from now, as it does after a dismissal.
                memory.gone.Add(rejected.userId!);
                memory.vacantSince = context.Now.ToMillisSince1970Long();
                break;
            case "SEND_GUILD_CHAT_MESSAGE_2":
                var message = (string?)data["message"] ?? "";
                // Cuts a longer message instead of refusing it: of 1200 characters the first 1000
                // are kept.
                if (message.Length > MostLetters) message = message[..MostLetters];
                // Push returns the number of the new event. The answer uses it both as the ID of
                // the message and as the last chat event the game knows. The members react only
                // after that, so their replies can't be mistaken for something already received.
                var number = context.Push(ChannelType.guildchat, new EventDto { type = "GuildChatEvent", sourceUser = LocalGuild.GetPlayer(context), _content = message, timestamp = context.Now.ToMillisSince1970Long() });
                answer = new SendGuildChatMessageResponseDto { guildEventsState =
                    new() { guildChatEventId = number, lastGuildChatEventId = number, lastGuildEventId = new GuildGifts(context, guild).GetLastKnownEvent() } };
                life.Answer(message);
                break;
            case "GUILD_CREATE_GIFT_REQUEST": new GuildGifts(context, guild).Ask((string?)data["requestId"] ?? "", (string?)data["giftId"] ?? "", (int?)data["amount"] ?? 0); break;
            case "GUILD_DONATE_TO_GIFT_REQUEST": new GuildGifts(context, guild).Give((string?)data["requestId"] ?? ""); break;
            case "CLAIM_GUILD_LEVEL_UP":
                // The game may have ended before the player got the reward.
                if (context.IsFromEarlierStart && context.Save.guilds.guildState?.GuildLevelUps?.Exists(IsClaimed) == true) break;
                // Reached when the reward counts as received. Otherwise the level-up stays in the
                // memory and can be claimed again.
                memory.levelUps.RemoveAll(IsClaimed);
                break;
            case "CLAIM_GUILD_QUEST": new GuildQuests(context, guild).Claim((string?)data["questId"]); break;
            case "FETCH_QUEST_PARTICIPANTS": answer = new FetchQuestParticipantsResponseDto { participants = new GuildQuests(context, guild).GetParticipants((string?)data["questId"]) }; break;
        }
        // Has to come before GetState, which looks up the guild through the context again instead
        // of using the variables here.
        memory.Keep(context);
        return type is "GET_GUILD_STATE" or "GUILD_CREATE_GIFT_REQUEST" ? GetState(context) : type == "GUILD_DONATE_TO_GIFT_REQUEST" ? GetState(context, heardUntil) : answer;

        // Without a guildLevel in the request the comparison with null is false, so no level-up is
        // removed.
        bool IsClaimed(GuildLevelUpDto levelUp) => (int)levelUp.level == (int?)data["guildLevel"];
    }

    public void HearOfQuests(IReadOnlyList<QuestChangeDto> changes, LocalContext context)
    {
        // Without a change that belongs to a guild, which includes an empty list, this ends before
        // the guild is even looked up.
        if (changes.All(change => change.owner != nameof(QuestOwnerType.Guild)) || LocalGuild.GetOwn(context) is not { Memory: { } memory } guild) return;
        new GuildQuests(context, guild).Hear(changes.Where(change => change.owner == nameof(QuestOwnerType.Guild)));
        memory.Keep(context);
    }

    /// <summary>Restores the player's membership from his progress if it isn't stored here.</summary>
    public void Start(LocalContext context)
    {
        // With a stored memory the progress is no longer consulted, since the memory is what the
        // requests have changed since then.
        if (GuildMemory.Read(context) is { } remembered)
        {
            // Older versions left applicants waiting although the guild was open.
            if (remembered is not { joinType: GuildJoinType.AUTO_ACCEPT, applicants.Count: > 0 } || LocalGuild.GetOwn(context) is not { } guild) return;
            new GuildLife(context, guild).LetIn();
            remembered.Keep(context);
            return;
        }
        GuildMemory memory = new();
        if (context.Save.guilds is { guildId: { Length: > 0 } id } known)
        {
            var state = known.guildState;
            // A guild that Find knows is remembered with the player as a simple member. An unknown
            // ID is treated as a guild he founded: he leads it, it was founded when he joined, and
            // its ID serves as its name until the saved state supplies a better one.
            memory = LocalGuild.Find(context, id)?.Remember(GuildMemberRole.Member) ?? new() { id = id, foundedAt = known.lastJoinedAt ?? 0, role = GuildMemberRole.Leader, name = id };
            // The saved state overrides both guesses above, including the role if the player is
            // found among its members.
            if (state != null)
            {
                (memory.name, memory.tag, memory.description, memory.emblem, memory.country) = (state.Name ?? "", state.Tag ?? "", state.Description ?? "", state.EmblemId ?? "", state.CountryCode ?? "");
                (memory.level, memory.xp, memory.minLevel, memory.joinType, memory.nameChanges) = ((int)state.Level, state.Xp, state.MinLevelCriteria, state.GuildJoinType, state.NameChangesAmount);
                if (state.Me() is { } player) memory.role = player.role;
            }
            // The guild's life resumes from livedUntil, so the next GoOn fills the time from the
            // player's joining until now.
            memory.livedUntil = memory.joinedAt = known.lastJoinedAt ?? context.Now.ToMillisSince1970Long();
        }
        // Also stored if the player has no guild. The memory then has no ID, which AddTo reads as
        // having none.
        memory.Keep(context);
    }

    public void AddTo(HeroPlayerStateDto state, LocalContext context)
    {
        // The ID comes from the memory, not from the progress. If the two disagree because the
        // player has left, an empty ID is sent and corrects the game.
        var (known, id) = (context.Save.guilds, GuildMemory.Read(context)?.id ?? "");
        // Without a guild there is nothing to send, unless the player's game still has one.
        if (id == "" && !known.HasGuildId()) return;
        state.guildInfo = new()
        {
            guildId = id, lastGiftingRequestAt = known.lastGiftingRequestAt, lastJoinedAt = known.lastJoinedAt ?? GuildMemory.Read(context)?.joinedAt, freeGuildJoinCounter = known.freeGuildJoinCounter,
            joinRequests = known.joinRequests,
        };
    }

    public void CatchUp(LocalContext context)
    {
        // Comes first because an accepted application puts the player into a guild, which can then
        // go on within the same call.
        Decide(context);
        GoOnWithoutPlayer(context);
        if (LocalGuild.GetOwn(context) is not { Memory: { } memory } guild) return;
        new GuildLife(context, guild).GoOn();
        // Members also talk while the player does nothing. If nothing has happened, nothing is written.
        context.Wake(context.Now.AddSeconds(SecondsBetweenLooks));
        if (context.Pushed.Count > 0) memory.Keep(context);
    }

    private static void GoOnWithoutPlayer(LocalContext context)
    {
        var left = GuildMemory.ReadLeft(context);
        // Only guilds with a founding time go on without the player. If he has left none of those,
        // the search through all guilds is spared.
        if (left.Values.All(memory => memory.foundedAt == null)) return;
        var hasChanged = false;
        // The operator |= calls the method for each guild even if an earlier one has already
        // changed. With || the later guilds would stand still.
        foreach (var guild in LocalGuild.GetAll(context).Where(guild => guild is { Memory: null, Known.foundedAt: not null })) hasChanged |= new GuildLife(context, guild).GoOnWithoutPlayer();
        if (hasChanged) GuildMemory.KeepLeft(context, left);
    }

    // The player's own guild

    /// <param name="heardUntil">The event after which the player's game gets contributions to quests, if it doesn't take them from this answer; null if it does.</param>
    internal static GetGuildStateResponseDto GetState(LocalContext context, long? heardUntil = null)
    {
        // Callers make sure that the player has a guild; without one this fails.
        var guild = LocalGuild.GetOwn(context)!;
        // A game that was killed gets all events again after a gift that it has not saved.
        var known = new GuildGifts(context, guild).GetLastKnownEvent();
        // Quests may be noted as told only if this answer is what tells the game about them. After
        // a donation the contributions reach it as events instead.
        if (heardUntil == null) new GuildQuests(context, guild).NoteAsTold(known);
        context.Silence(ChannelType.guild, known, GuildHunt.ToldEvent);
        guild.Memory!.Keep(context);
        context.CanAnswerAgain = true;
        // The smaller number wins: if the last known event is 12 and the game had heard up to 9,
        // it gets 9 and fetches 10 to 12 itself. Without heardUntil it gets 12.
        return new()
        {
            guild = guild.ToState(), extension = guild.ToExtension(),
            guildEventsState = new() { lastGuildEventId = Math.Min(known, heardUntil ?? known), lastGuildChatEventId = context.GetLastNumber(ChannelType.guildchat) },
        };
    }

    /// <summary>Adds the player to a guild. The members have talked before and greet him.</summary>
    private static void Enter(LocalContext context, GuildMemory memory)
    {
        // Both channels have to be cleared before GoOn writes the new guild's past into them. The
        // player's open applications lapse as well, wherever he sent them.
        context.BeginAnew(ChannelType.guild);
        context.BeginAnew(ChannelType.guildchat);
        context.Set(ApplicationsKey, new List<Application>());
        // A guild that began with the player has no past, so its life starts when he joined. In
        // any other it starts 36 hours ago, and GoOn then fills these hours with chat.
        memory.livedUntil = memory.HasBegunWithPlayer() ? memory.joinedAt : context.Now.AddDays(-DaysBefore).ToMillisSince1970Long();
        // GetOwn finds the guild only through the stored memory. The second Keep at the end saves
        // what GoOn and the greetings have added since.
        memory.Keep(context);
        var guild = LocalGuild.GetOwn(context)!;
        GuildLife life = new(context, guild);
        // Runs before the player's arrival is pushed, so that the older chat comes before it.
        life.GoOn();
        context.Push(ChannelType.guildchat,
            new EventDto { type = memory.HasBegunWithPlayer() ? "CreatedGuildEvent" : "GuildMemberJoinedEvent", sourceUser = LocalGuild.GetPlayer(context), timestamp = context.Now.ToMillisSince1970Long() });
        // Two greetings follow, after 4 and after 19 seconds.
        for (var i = 0; i < 2; i++) life.SaySoon("welcome", null, context.Save.player.name, seconds: 4 + 15 * i);
        guild.Memory!.Keep(context);
    }

    private static GetGuildStateResponseDto Found(JObject data, LocalContext context)
    {
        var now = context.Now.ToMillisSince1970Long();
        // The ID follows from the player's seed and the current millisecond, so foundings at
        // different times get different IDs.
        GuildMemory memory = new() { id = LocalContext.GetId($"{context.Seed}/guild/{now}"), foundedAt = now, joinedAt = now, role = GuildMemberRole.Leader };
        // Fills in the name, from which the tag is made below. Edit counts the first name as a
        // change, so the counter is set back afterwards.
        Edit(memory, data);
        memory.nameChanges = 0;
        memory.tag = CreateTag(context, memory.name);
        Enter(context, memory);
        return GetState(context);
    }

    /// <summary>
    /// Fields missing from the request are treated differently: name and emblem stay as they are,
    /// whereas description and country become empty, the minimum level becomes 1 and the guild
    /// becomes open. The game therefore has to send the complete settings. The tag isn't touched,
    /// so a renamed guild keeps it.
    /// </summary>
    private static void Edit(GuildMemory memory, JObject data)
    {
        var name = (string?)data["name"] ?? memory.name;
        if (name != memory.name) memory.nameChanges++;
        (memory.name, memory.description, memory.emblem) = (name, (string?)data["description"] ?? "", (string?)data["icon"] ?? memory.emblem);
        (memory.country, memory.minLevel) = ((string?)data["countryCode"] ?? "", (int?)data["minLevelCriteria"] ?? 1);
        memory.joinType = data["guildJoinType"]?.ToObject<GuildJoinType>(ServerJson.Serializer) ?? GuildJoinType.AUTO_ACCEPT;
    }

    /// <summary>Creates the tag by which others can find the guild.</summary>
    private static string CreateTag(LocalContext context, string name)
    {
        StringBuilder tag = new();
        // Takes the first three ASCII letters or digits and skips the rest, then fills up with X:
        // "Ö-Klub 7" gives KLU, "A!" gives AXX, and a name without usable characters gives XXX.
        foreach (var letter in name.ToUpperInvariant().Where(char.IsAsciiLetterOrDigit).Take(TagLength)) tag.Append(letter);
        while (tag.Length < TagLength) tag.Append('X');
        for (var number = 2; LocalGuild.Find(context, null, tag.ToString()) != null; number++) tag.Length = TagLength - 1;
        return tag.ToString();
    }

    private static void Dismiss(LocalContext context, LocalGuild guild, string? userId)
    {
        // Refuses before anything is changed, so a failed dismissal leaves no trace in the memory.
        var member = GetLower(guild, userId);
        guild.Memory!.gone.Add(member.Id);
        guild.Memory.vacantSince = context.Now.ToMillisSince1970Long();
        // A gift that the dismissed member wished for could no longer reach him, so his wishes go
        // with him.
        guild.Memory.wishes.RemoveAll(wish => wish.recipient == member.Id);
        context.Push(ChannelType.guildchat,
            new EventDto { type = "GuildMemberKickedEvent", sourceUser = LocalGuild.GetPlayer(context), targetUser = LocalGuild.ToUser(member), timestamp = context.Now.ToMillisSince1970Long() });
        // The player's place in the next war is free.
        context.Wake(context.Now);
    }

    private static void SetRole(LocalContext context, LocalGuild guild, string? userId, GuildMemberRole role)
    {
        // Three conditions protect the ranks: the member must be below the player, the player must
        // be at least co-leader, and the new role may not exceed his own. A co-leader can thus
        // raise an officer to co-leader, but can't lower him again, as they are then equal.
        var (member, memory) = (GetLower(guild, userId), guild.Memory!);
        Need(memory, GuildMemberRole.CoLeader);
        if (role > memory.role) throw new LocalRefusal(NotAllowed);
        // Compared before the new role is stored, since afterwards both would be equal and each
        // change would be announced as a demotion.
        var isHigher = role > guild.GetRole(member.Id);
        memory.roles[member.Id] = role;
        // Only a leader gets this far with that role. He hands it over and steps down, so the
        // guild keeps a single leader.
        if (role == GuildMemberRole.Leader) memory.role = GuildMemberRole.CoLeader;
        context.Push(ChannelType.guildchat, new EventDto
        {
            type = isHigher ? "GuildMemberPromotedEvent" : "GuildMemberDemotedEvent", sourceUser = LocalGuild.GetPlayer(context), targetUser = LocalGuild.ToUser(member), _content = role.GetDtoString(),
            timestamp = context.Now.ToMillisSince1970Long(),
        });
    }

    /// <summary>Returns the member if the player's role is higher than his. Otherwise the action is refused.</summary>
    private static LocalNeighbour GetLower(LocalGuild guild, string? userId)
    {
        if (guild.Members.Find(member => member.Id == userId) is not { } member) throw new LocalRefusal(NotMember);
        // The role has to be strictly higher; equals can't act on each other.
        return guild.GetRole(member.Id) < guild.Memory!.role ? member : throw new LocalRefusal(NotAllowed);
    }

    private static void Need(GuildMemory memory, GuildMemberRole role)
    {
        // Relies on the order of the enum, in which a higher role has a greater value.
        if (memory.role < role) throw new LocalRefusal(NotAllowed);
    }

    /// <summary>Sets the player's role, to test its rights. For developers.</summary>
    internal static void SetOwnRole(LocalContext context, GuildMemberRole role)
    {
        // Skips the checks that SetRole makes. If the player becomes leader, the present one is
        // made co-leader, so that there aren't two.
        if (LocalGuild.GetOwn(context) is not { Memory: { } memory } guild) return;
        if (role == GuildMemberRole.Leader)
            foreach (var member in guild.Members.Where(member => guild.GetRole(member.Id) == role)) memory.roles[member.Id] = GuildMemberRole.CoLeader;
        memory.role = role;
        memory.Keep(context);
    }

    /// <inheritdoc cref="SetOwnRole"/>
    internal static void BringApplicants(LocalContext context, int amount)
    {
        // Doesn't touch the role, but lets the given number of applicants apply at once and stores
        // them together.
        if (LocalGuild.GetOwn(context) is not { Memory: { } memory } guild) return;
        GuildLife life = new(context, guild);
        for (var i = 0; i < amount; i++) life.ApplyNow();
        memory.Keep(context);
    }

    private static GuildJoinRequestDto GetApplicant(GuildMemory memory, JObject data)
    {
        // The right is checked first, so a simple member isn't told whether a request exists.
        Need(memory, GuildMemberRole.Officer);
        return memory.applicants.Find(applicant => applicant.userId == (string?)data["userId"]) ?? throw new LocalRefusal("no_such_request");
    }

    /// <summary>
    /// An applicant who is no longer found gives null, which the caller filters out, so one stale
    /// request doesn't spoil the list.
    /// </summary>
    private static JoinGuildRequestEntryDto? ToEntry(LocalContext context, LocalGuild guild, GuildJoinRequestDto applicant) => LocalNeighbour.Find(context, applicant.userId) is not { } who ? null : new()
    {
        userId = who.Id, createdOn = applicant.appliedOn, displayName = who.Name, avatar = who.Avatar, level = guild.GetLevel(who),
    };

    // Other guilds

    private static List<GuildSearchResultDto> List(JObject data, LocalContext context)
    {
        // The requested level is counted from 0, but that of guilds from 1.
        var (level, country, name) = ((int?)data["maxRequiredHeroLevel"] ?? 0, (string?)data["countryCode"], (string?)data["nameOrTag"]);
        // A requested level of 4 finds guilds that ask for level 5 or less; 0 or a missing one
        // finds all. Full guilds are hidden unless they are asked for or a name is given, since
        // whoever searches by name wants that guild. The name may match in part, the tag only as a
        // whole.
        var found = LocalGuild.GetAll(context).Where(guild =>
            (level <= 0 || guild.MinLevel <= level + 1) && ((bool?)data["showFull"] == true || !string.IsNullOrEmpty(name) || !guild.IsFull) && (string.IsNullOrEmpty(country) || guild.Country == country)
            && (string.IsNullOrEmpty(name) || guild.Name.Contains(name, StringComparison.OrdinalIgnoreCase) || guild.Tag.Equals(name, StringComparison.OrdinalIgnoreCase))).ToArray();
        // Shuffled before the list is cut to 20, so that guilds further back get their turn too.
        if ((bool?)data["random"] == true) new Random(Seeds.Next()).Shuffle(found);
        return [.. found.Take(MostFound).Select(guild => guild.ToSearchResult())];
    }

    private static List<Application> GetApplications(LocalContext context) => context.Get<List<Application>>(ApplicationsKey) ?? [];

    private static void Apply(LocalContext context, string? guildId)
    {
        if (LocalGuild.Find(context, guildId) is not { } guild) throw new LocalRefusal("no_such_guild");
        var applications = GetApplications(context);
        // A second application to the same guild is ignored without a refusal, so the first keeps
        // its date and its time of decision.
        if (applications.Exists(application => application.guildId == guild.Id)) return;
        var random = LocalContext.GetRandom($"{context.Seed}/{guildId}/{context.Now.Ticks}");
        // The upper bound is exclusive, so the answer takes between 40 and 299 seconds. Wake has
        // the context look again at that moment.
        var until = context.Now.AddSeconds(random.Next(40, 300));
        applications.Add(new(guild.Id, context.Now.ToMillisSince1970Long(), until.ToMillisSince1970Long()));
        context.Set(ApplicationsKey, applications);
        context.Wake(until);
    }

    /// <summary>Lets officers of other guilds decide about the player's applications.</summary>
    private static void Decide(LocalContext context)
    {
        var (applications, now) = (GetApplications(context), context.Now.ToMillisSince1970Long());
        if (applications.Count == 0) return;
        var hasGuild = LocalGuild.GetOwn(context) != null;
        // The copy made by ToList is necessary because the loop removes from the list it was taken
        // from.
        foreach (var application in applications.Where(application => application.until <= now).ToList())
        {
            applications.Remove(application);
            // Once the player has a guild, due applications disappear without an answer. The same
            // happens if the guild no longer exists.
            if (hasGuild || LocalGuild.Find(context, application.guildId) is not { } guild) continue;
            var isAccepted = !guild.IsFull && (int)context.Save.player.GetRealPowerLevel() >= guild.MinLevel;
            GuildJoinRequestEventDto answer = new() { userId = context.UserId, guildId = guild.Id, createdOn = application.createdOn, rejectedOn = isAccepted ? null : now };
            // The ID depends only on the guild and the time of the application, so LocalInbox
            // recognises the item if the same decision is made again.
            LocalInbox.Add(context, new GuildJoinRequestInboxItem
            {
                id = new(LocalContext.GetId($"{guild.Id}/{application.createdOn}")), type = nameof(InboxItemType.guildJoinRequest), createdAt = now, guildName = guild.Name, emblemId = guild.ToSearchResult().icon,
                joinOutcome = isAccepted ? JoinOutcome.Accepted : JoinOutcome.Rejected,
            });
            if (isAccepted)
            {
                Enter(context, guild.Remember(GuildMemberRole.Member));
                hasGuild = true;
                // Enter has emptied the stored list, but the local one is stored after the loop
                // and would bring the other applications back. Those still in the copy are passed
                // over because of hasGuild.
                applications.Clear();
            }
            context.Push(ChannelType.user, isAccepted ? nameof(UserEventType.GuildJoinRequestAccepted) : nameof(UserEventType.GuildJoinRequestRejected), answer);
        }
        context.Set(ApplicationsKey, applications);
        // The earliest remaining decision sets the next look. Min would throw on an empty list.
        if (applications.Count > 0) context.Wake(applications.Min(application => application.until).ToDateTimeUtcFromUnixMs());
    }
}
