using static KalnClient.SoundContext;

namespace KalnClient;

/// <summary>The settings of a context.</summary>
/// <param name="mixState">The state of the mix, which makes the music quieter; null has no influence.</param>
/// <param name="banks">The banks that are loaded while the context is active.</param>
public sealed class SoundContextConfig(SoundContext context, string? mixState, params string[] banks)
{
    public readonly SoundContext context = context;
    public readonly string? mixState = mixState;
    public readonly IReadOnlyList<string> banks = banks;
}

/// <param name="contexts">The contexts. If several are active, the first one with a mix is used.</param>
public sealed class SoundContexts(params List<SoundContextConfig> contexts)
{
    /// <summary>The states of the mix. In ceremonies the music makes room for jingles.</summary>
    private const string Ceremony = "Ceremony", Speech = "Speech", OfPopup = "Popup", Normal = "Normal";

    public readonly List<SoundContextConfig> contexts = contexts;

    public static SoundContexts Default { get; } = new(
        new(SummonPopup, Ceremony, "summoning"), new(SummonSequence, Ceremony, "summoning", "jingles"), new(ChestOpening, Ceremony, "chests"), new(HeroSequence, Ceremony, "jingles"),
        new(PowerLevelUp, Ceremony, "jingles"), new(SeasonEnd, Ceremony, "season_end", "jingles"), new(DialoguePopup, Speech), new(Popup, OfPopup),
        new(Battle, Normal, "battle", "abilities", "jingles"), new(ActiveBattle, null), new(OnslaughtBattle, null, "onslaught"), new(SalvageRunBattle, null, "treasure_beach"),
        new(LegendaryEventBattle, null), new(Campaign, null, "jingles"), new(HeroDetails, null, "jingles"), new(Home, null), new(Shop, null), new(Collection, null), new(Quest, null),
        new(Guilds, null), new(GuildBoss, null), new(SoundContext.GuildWarsWarView, null, "jingles"), new(Loading, null), new(Splash, Normal, "splash_screen"), new(Always, Normal, "general", "music"));

    public SoundContextConfig? GetContext(SoundContext context)
    {
        foreach (var config in contexts)
            if (config.context == context) return config;
        return null;
    }
}
