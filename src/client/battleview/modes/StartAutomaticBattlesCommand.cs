using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Plays the battles of testing configurations, one after the other, until somebody leaves one.</summary>
/// <param name="startMatch">Opens a battle.</param>
/// <param name="minimumBatteryPct">From 0 to 1: with less the run ends. None does not care.</param>
/// <param name="notify">Tells whoever watches how far the run is: often at first, later once an hour.</param>
public sealed class StartAutomaticBattlesCommand(AutomaticBattleServices services, Action<IGameModeSource> startMatch, float? minimumBatteryPct = null, Action<string>? notify = null)
{
    private const int MaxPointerOffset = 1073741823;
    private static readonly int[] _noticeIntervals = [1, 5, 15, 60];

    private DateTime? _nextNotice;
    private int _noticeInterval;

    public void Execute(AutomaticTestingConfigDto[] testConfigs) => StartNextBattle(testConfigs, 0);

    /// <param name="battleCount">How many there were.</param>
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
        // Runs last for hours, in which newer content may have come.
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

    /// <param name="draw">From 0 to below a number.</param>
    public static AutomaticTestingConfigDto ChooseByWeight(AutomaticTestingConfigDto[] testConfigs, Func<int, int> draw)
    {
        var left = draw(testConfigs.Sum(Weight));
        return testConfigs.First(config => (left -= Weight(config)) <= 0);

        static int Weight(AutomaticTestingConfigDto config) => (int)(config.weight * 100);
    }
}
