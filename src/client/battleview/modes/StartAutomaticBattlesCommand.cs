using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Plays the battles of testing configurations, one after the other, until somebody leaves one.</summary>
/// <param name="startMatch">Opens a battle.</param>
public sealed class StartAutomaticBattlesCommand(AutomaticBattleServices services, Action<IGameModeSource> startMatch)
{
    private const int MaxPointerOffset = 1073741823;

    public void Execute(AutomaticTestingConfigDto[] testConfigs) => StartNextBattle(testConfigs, 0);

    /// <param name="battleCount">How many there were.</param>
    public void StartNextBattle(AutomaticTestingConfigDto[] testConfigs, int battleCount)
    {
        var config = ChooseByWeight(testConfigs, Random.Shared.Next);
        var offset = config.battle!.StartAtRandomConfigPointer ? Random.Shared.Next(MaxPointerOffset) : 0;
        services.Logger.Log($"Starting battle *#{battleCount + 1}* + configPointerOffset {offset} to config *\"{config.name}\"*.", LogTopic.EndlessBattleTester, LogLevel.Info);
        startMatch(new AutomaticBattlesGameModeSource(config, testConfigs, battleCount + 1, offset, StartNextBattle, services)
        {
            IsSlow = config.chanceToUseLowFPS > 0 && Random.Shared.Next(100) <= config.chanceToUseLowFPS,
        });
    }

    /// <param name="draw">From 0 to below a number.</param>
    public static AutomaticTestingConfigDto ChooseByWeight(AutomaticTestingConfigDto[] testConfigs, Func<int, int> draw)
    {
        var left = draw(testConfigs.Sum(Weight));
        return testConfigs.First(config => (left -= Weight(config)) <= 0);

        static int Weight(AutomaticTestingConfigDto config) => (int)(config.weight * 100);
    }
}
