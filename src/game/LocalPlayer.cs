using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln;

/// <summary>The one who plays on this machine, and how far the campaigns have been won.</summary>
public sealed class LocalPlayer
{
    readonly GameConfigDto _config;
    readonly UserProgressionData _data;
    readonly IUserProgressionSave _save = new MockUserProgressionSave();

    /// <param name="config">The configuration.</param>
    /// <param name="folder">Holds the player's state; without one nothing is kept.</param>
    public LocalPlayer(GameConfigDto config, string? folder)
    {
        _config = config;
        if (folder is null)
        {
            _data = new();
            _data.Reset();
            UserProgression.SetInitialValues(_data, config);
        }
        else
        {
            UserProgressionDataLoader loader = new(UserProgressionDataLoader.LOCAL_ENVIRONMENT, new ConsoleLogger(), folder: folder);
            (_data, var isNew) = loader.LoadOrCreate();
            loader.InitModel(_data, isNew, config);
            _save = new UserProgressionSave(_data, loader);
        }
    }

    /// <summary>The first one that was never won, or the last; counts from 1 through all campaigns.</summary>
    public int NextBattle
    {
        get
        {
            var battles = Battles.ToList();
            var next = battles.FindIndex(battle => _data.campaigns.GetOrAdd(battle.Type, battle.Campaign) is var campaign
                && !(campaign.HasLevel(battle.Index) && campaign.GetLevel(battle.Index).GetWins() > 0));
            return next < 0 ? battles.Count : next + 1;
        }
    }

    IEnumerable<(CampaignType Type, CampaignBattlesConfig Campaign, int Index)> Battles =>
        _config.battles.campaigns.OrderBy(type => type.Key).SelectMany(type => type.Value.SelectMany(campaign => campaign.battles.Select((_, i) => (type.Key, campaign, i))));

    /// <summary>Is written at once: nobody wants to win a battle twice.</summary>
    public void EndBattle(int number, bool won)
    {
        var (type, config, index) = Battles.ElementAt(number - 1);
        var campaign = _data.campaigns.GetOrAdd(type, config);
        while (!campaign.HasLevel(index)) OpenNext();
        var level = campaign.GetLevel(index);
        if (won) level.MarkWin();
        else level.MarkLose();
        if (won && campaign.GetNextLocationIndex() == index + 1 && index + 1 < config.battles.Count) OpenNext();
        _data.campaigns.lastPlayedCampaignId[type] = config.id;
        _save.SaveImmediately(UserProgressionSaveType.All);

        void OpenNext()
        {
            campaign.AddLevelAndMarkAsUnreached(config.battles[campaign.GetNextLocationIndex()].maxAttempts != null);
            campaign.MarkLastLevelAsReached();
        }
    }
}
