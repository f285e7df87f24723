using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Plays the battles of test configurations one after the other, until one of them is left.</summary>
/// <param name="startMatch">Starts a battle.</param>
/// <param name="minimumBatteryPct">The charge of the battery, from 0 to 1, below which the series ends; null for no limit.</param>
/// <param name="notify">Reports the progress of the series: often at first, later once an hour.</param>
public sealed class StartAutomaticBattlesCommand(AutomaticBattleServices services, Action<IGameModeSource> startMatch, float? minimumBatteryPct = null, Action<string>? notify = null)
{
    private const int MaxPointerOffset = 1073741823;
    private static readonly int[] _noticeIntervals = [1, 5, 15, 60];

    private DateTime? _nextNotice;
    private int _noticeInterval;

    public void Execute(AutomaticTestingConfigDto[] testConfigs) => StartNextBattle(testConfigs, 0);

    /// <param name="battleCount">The number of battles so far.</param>
    public void StartNextBattle(AutomaticTestingConfigDto[] testConfigs, int battleCount)
    {
        if (Devices.Battery is >= 0 and var battery && battery < minimumBatteryPct)
        {
            services.Logger.Log($"Not enough battery {(int)(battery * 100)}% to start next automatic battle", LogTopic.EndlessBattleTester, LogLevel.Error);
            Loader.LoadTools(KalnScene.KalnEndlessBattles);
            return;
        }
        var config = ChooseByWeight(testConfigs, Random.Shared.Next);
        var offset = config.battle!.StartAtRandomConfigPointer ? Random.Shared.Next(MaxPointerOffset) : 0;
        services.Player.ExperimentProgression.Cheat_SetRandomExperimentGroups();
        // A series lasts for hours, so there may be newer content by now.
        var globals = Globals.Get();
        globals.LoadGameConfigIfUpdated("AutoBattle");
        services = services with { GameConfig = globals.gameConfigData.gameConfigDto!, Universe = globals.currentKalnUniverse };
        Tell($"Starting battle *#{battleCount + 1}* + configPointerOffset {offset} to config *\"{config.name}\"*.");
        startMatch(new AutomaticBattlesGameModeSource(config, testConfigs, battleCount + 1, offset, StartNextBattle, services)
        {
            IsSlow = config.chanceToUseLowFPS > 0 && Random.Shared.Next(100) <= config.chanceToUseLowFPS,
        });
    }

    private void Tell(string text)
    {
        services.Logger.Log(text, LogTopic.EndlessBattleTester, LogLevel.Info);
        if (DateTime.Now < _nextNotice) return;
        var minutes = _noticeIntervals[_noticeInterval];
        notify?.Invoke($"{text} Next notification in {minutes}min");
        _nextNotice = DateTime.Now.AddMinutes(minutes);
        _noticeInterval = Math.Min(_noticeInterval + 1, _noticeIntervals.Length - 1);
    }

    /// <param name="draw">Returns a random number from 0 to below the given one.</param>
    public static AutomaticTestingConfigDto ChooseByWeight(AutomaticTestingConfigDto[] testConfigs, Func<int, int> draw)
    {
        var left = draw(testConfigs.Sum(Weight));
        return testConfigs.First(config => (left -= Weight(config)) <= 0);

        static int Weight(AutomaticTestingConfigDto config) => (int)(config.weight * 100);
    }
}
