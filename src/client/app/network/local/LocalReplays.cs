/*
 * Keeps shared battles as separate texts, while a list under one key holds their IDs from the
 * oldest to the newest. Posting stores the text, updates the list and then announces the replay in
 * the guild's chat. Fetching needs both the listed ID and its text, and is refused if either is
 * missing.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Battles that the player has shared in his guild's chat.</summary>
public sealed class LocalReplays : ILocalFeature
{
    private const string Key = "shownBattles";

    /// <summary>The number of stored replays. Older ones can't be watched any more.</summary>
    private const int Most = 10;

    public IReadOnlyList<string> Events => ["POST_REPLAY", "FETCH_REPLAY"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        var all = context.Get<List<string>>(Key) ?? [];
        if (type == "FETCH_REPLAY")
        {
            var wanted = (string?)data["replayId"] ?? "";
            return new FetchReplayResponseDto { replay = all.Contains(wanted) && context.Texts.Find(wanted) is { } found ? found : throw new LocalRefusal("no_such_replay") };
        }
        var text = (string?)data["replay"] ?? throw new LocalRefusal("no_replay");
        var id = LocalContext.GetId(text);
        // The text is stored before its ID is listed, so a failed write leaves the list as it was.
        if (!context.Texts.Keep(id, text)) throw new LocalRefusal("no_room");
        // An ID that is already listed moves to the newest end, so it takes up one place only.
        all.Remove(id);
        all.Add(id);
        // With ten replays stored, an eleventh removes the first ID together with its text.
        for (; all.Count > Most; all.RemoveAt(0)) context.Texts.Drop(all[0]);
        context.Set(Key, all);
        // Without a guild or its memory the replay is still stored and answered, but not
        // announced.
        if (LocalGuild.GetOwn(context) is { Memory: { } memory } guild)
        {
            context.Push(
                ChannelType.guildchat, new EventDto { type = "GuildReplayEvent", sourceUser = LocalGuild.GetPlayer(context), timestamp = context.Now.ToMillisSince1970Long() },
                new ReplayEventDto
                {
                    replayId = id, battleVersion = (string?)data["battleVersion"], gameMode = data["gameMode"]?.ToObject<GameMode>(ServerJson.Serializer) ?? GameMode.Unknown, metaData = (string?)data["metaData"],
                });
            new GuildLife(context, guild).SaySoon("replay", null, context.Save.player.name, seconds: 40);
            memory.Keep(context);
        }
        return new PostReplayResponseDto { replayId = id };
    }
}
