/*
 * Keeps one player's state and translates battle numbers, which run from 1 through all campaigns,
 * into a campaign and a level in it. The constructor loads the state from the folder, or makes a
 * new one whose save is a mock. NextBattle and EndBattle work directly on _data, and so does the
 * UserProgression, which is made on first use. Update has to be called regularly for changes to be
 * written, apart from those that EndBattle saves at once.
 */
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln;

/// <summary>The one who plays on this machine, without a server, and how far the campaigns have been won.</summary>
public sealed class LocalPlayer
{
    const int LAST_CAMPAIGN_LEVEL_IN_CLIENT = 15;

    readonly GameConfigDto _config;
    readonly GlobalConfigDto _global;
    readonly string? _folder;
    /// <summary>
    /// One object shared with the progression and the save; replacing it would leave them working
    /// on different states.
    /// </summary>
    readonly UserProgressionData _data;
    /// <summary>
    /// Holds if there is no folder; with one, the constructor puts a real save in its place.
    /// </summary>
    readonly IUserProgressionSave _save = new MockUserProgressionSave();
    readonly TimeSource _timeSource = new();
    readonly TimeScheduler _timeScheduler;
    UserProgression? _progression;

    /// <param name="folder">Holds the player's state; without one nothing is kept.</param>
    public LocalPlayer(GameContent content, string? folder)
    {
        (_config, _global, _folder) = (content.Config, content.Global, folder);
        _timeScheduler = new(_timeSource);
        if (folder is null)
        {
            _data = new();
            _data.Reset();
            UserProgression.SetInitialValues(_data, _config);
        }
        else
        {
            UserProgressionDataLoader loader = new(UserProgressionDataLoader.LOCAL_ENVIRONMENT, new ConsoleLogger(), folder: folder);
            (_data, var isNew) = loader.LoadOrCreate();
            loader.InitModel(_data, isNew, _config);
            _save = new UserProgressionSave(_data, loader);
        }
    }

    /// <summary>What works on the player's state. Nobody hears what it tells the server.</summary>
    public UserProgression Progression => _progression ??= CreateProgression();

    /// <summary>Once a frame. Writes what has changed.</summary>
    public void Update()
    {
        // The progression goes before the save, so that what it changes can be written in the same
        // frame.
        _progression?.Update();
        _save.Update();
        _timeScheduler.Update();
    }

    /// <summary>The first one that was never won, or the last; counts from 1 through all campaigns.</summary>
    public int NextBattle
    {
        get
        {
            var battles = Battles.ToList();
            // GetOrAdd adds an entry for a campaign not yet begun, so merely asking for the next
            // battle can change the state. "is var" always matches and only gives the entry a
            // name.
            var next = battles.FindIndex(battle => _data.campaigns.GetOrAdd(battle.Type, battle.Campaign) is var campaign
                && !(campaign.HasLevel(battle.Index) && campaign.GetLevel(battle.Index).GetWins() > 0));
            // With the first three won, FindIndex gives 3 and the result is 4. If all are won it
            // gives -1, and the result is the last battle.
            return next < 0 ? battles.Count : next + 1;
        }
    }

    /// <summary>
    /// Defines what a battle number means: types by their key, then campaigns and battles as
    /// configured. If the first campaign has 10 battles, number 11 is index 0 of the second.
    /// Another order would give the numbers other battles.
    /// </summary>
    IEnumerable<(CampaignType Type, CampaignBattlesConfig Campaign, int Index)> Battles =>
        _config.battles.campaigns.OrderBy(type => type.Key).SelectMany(type => type.Value.SelectMany(campaign => campaign.battles.Select((_, i) => (type.Key, campaign, i))));

    /// <summary>Is written at once: nobody wants to win a battle twice.</summary>
    public void EndBattle(int number, bool won)
    {
        // ElementAt throws for a number below 1 or beyond the last battle.
        var (type, config, index) = Battles.ElementAt(number - 1);
        var campaign = _data.campaigns.GetOrAdd(type, config);
        while (!campaign.HasLevel(index)) OpenNext();
        var level = campaign.GetLevel(index);
        if (won) level.MarkWin();
        else level.MarkLose();
        // Only a win in the newest open level opens another, and only within the campaign. Of 10
        // battles, winning index 3 opens index 4 if that was not yet open; winning index 9 opens
        // nothing.
        if (won && campaign.GetNextLocationIndex() == index + 1 && index + 1 < config.battles.Count) OpenNext();
        _data.campaigns.lastPlayedCampaignId[type] = config.id;
        _save.SaveImmediately(UserProgressionSaveType.All);

        // Adding comes first, since the mark goes to the last level. The flag tells whether the
        // battle's attempts are limited.
        void OpenNext()
        {
            campaign.AddLevelAndMarkAsUnreached(config.battles[campaign.GetNextLocationIndex()].maxAttempts != null);
            campaign.MarkLastLevelAsReached();
        }
    }

    /// <summary>
    /// Runs after the constructor has settled _data and _save, which it passes on. Services with no
    /// part in local play are placeholders.
    /// </summary>
    UserProgression CreateProgression() => new(
        Placeholder.Of<IGameEventService>(), Placeholder.Of<IPlayerEventService>(), _data, _config, _global, Placeholder.Of<ITracking>(), _save,
        Placeholder.Of<IFeatureUnlockerSettings>(), Placeholder.Of<IDebugSettings>(), new ConsoleLogger(), new RandomGenerator(), _timeSource, _timeScheduler,
        Placeholder.Of<IChannelManager>(), FeatureUnlockerProxy.New(), Placeholder.Of<IGameServices>(), Placeholder.Of<IDeviceData>(),
        Placeholder.Of<INewsfeedManager>(), _folder is null ? Placeholder.Of<IHashedProgressionSaveLoad>() : new HashedProgressionSaveLoad(_folder), null,
        devBuild: false, showAds: false, Placeholder.Of<ICampaignProgressionSettings>(), LAST_CAMPAIGN_LEVEL_IN_CLIENT);
}
