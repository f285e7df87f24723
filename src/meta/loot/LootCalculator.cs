using KalnCore;

namespace KalnMeta;

public sealed partial class LootCalculator(GameConfigDto gameConfig, IKalnLogger logger)
{
    GameConfigDto _gameConfig = gameConfig;

    public void UpdateConfig(GameConfigDto gameConfig) => _gameConfig = gameConfig;
}
