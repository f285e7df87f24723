using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Battles that the player has shown to the guild, without a server: they stand in its chat, and can be watched there.</summary>
public sealed class LocalReplays : ILocalFeature
{
    private const string Key = "replays";

    /// <summary>They are the largest things that are remembered. The chat forgets old ones as well.</summary>
    private const int Most = 5;

    private sealed record Shown(string Id, string Text);

    public IReadOnlyList<string> Events => ["POST_REPLAY", "FETCH_REPLAY"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        var all = context.Get<List<Shown>>(Key) ?? [];
        if (type == "FETCH_REPLAY")
            return new FetchReplayResponseDto { replay = all.Find(it => it.Id == (string?)data["replayId"])?.Text ?? throw new LocalRefusal("no_such_replay") };
        if (LocalGuild.GetOwn(context) == null || (string?)data["replay"] is not { Length: > 0 } replay) throw new LocalRefusal(LocalGuilds.NotMember);
        // Whoever shows the same battle again means that one.
        var id = LocalContext.GetId($"{context.Seed}/{replay}");
        all.RemoveAll(it => it.Id == id);
        all.Add(new(id, replay));
        all.RemoveRange(0, Math.Max(0, all.Count - Most));
        context.Set(Key, all);
        context.Push(ChannelType.guildchat, new EventDto { type = "GuildReplayEvent", sourceUser = LocalGuild.GetPlayer(context), timestamp = context.Now.ToMillisSince1970Long() }, new ReplayEventDto
        {
            replayId = id, battleVersion = (string?)data["battleVersion"], gameMode = Enum.TryParse((string?)data["gameMode"], out GameMode mode) ? mode : GameMode.Unknown, metaData = (string?)data["metaData"],
        });
        return new PostReplayResponseDto { replayId = id };
    }
}
