using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>The survival battle of the season. The heroes are the best of a player who has won a certain number of campaign battles.</summary>
public sealed class SurvivalBattleSource : IBattleSource
{
    private const int Side = 5;

    private readonly Lock _lock = new();
    private readonly SurvivalEventGameModeSource _battle;
    private readonly List<string> _lineup = [];

    /// <param name="won">How many campaign battles the player has won.</param>
    public SurvivalBattleSource(int won)
    {
        GameContent content = new ContentBattleSource().Content;
        LocalPlayer player = null!;
        Seeds.Repeat(0, () => player = new(content, folder: null));
        // The seed makes the battles' rewards, and with them the heroes, the same each time.
        Seeds.Repeat(1, () =>
        {
            MadeUpPlayer.WinBattles(player, won);
            MadeUpPlayer.BeginLiveEvent(player, "season");
        });
        KalnUniverse universe = new() { Boards = content.Boards, Tiles = content.Tiles.ConvertAll(tile => new KalnVisualTileConfiguration { Configuration = tile }) };
        GameModeServices services = new(player.Progression, content.Config, universe, Answers.Create<IViewCommandExecutor>((_, _) => null), null!, new NullLogger());
        SurvivalBattleData data = ViewCommandExecutor.CreateSurvivalBattle(player.Progression, player.Progression.SeasonalEventProgression.GetLiveEventId(), null)!;
        _battle = new(services, data);
        _lineup.AddRange(player.Progression.UnitProgression.GetUnlockedUnits().OrderByDescending(hero => hero.GetPower()).Select(hero => hero.Id)
            .Prepend(data.SurvivalBattleConfigDto.featuredHeroId!).Distinct().Take(Side).Select(id => new UnitConfigId(id, data.SurvivalBattleConfigDto.startRarity, isBorrowed: false).ToConfigId()));
    }

    public BattleConfiguration Create(int seed)
    {
        // Only one thread at a time: progressions serve only one.
        using var _ = _lock.EnterScope();
        BattleConfiguration battle = _battle.LoadBattle()!;
        var (id, player) = battle.Player.Players.First(player => player.Value.PlayerType == PlayerType.Human);
        player.PlayerType = PlayerType.AI;
        battle.PredefinedUnits.Add(new() { Id = id, Units = _lineup.ConvertAll(unit => new PredefinedUnit(unit)) });
        return battle;
    }
}
