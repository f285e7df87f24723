using System.Reflection;
using Art;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The menus of a made-up player, without a game around them. Situations that no player can reach can be made up as well: the server's answers, and single answers of the progressions. Everything else is real, so that a screen shows what it would show then.
/// </summary>
public sealed class MadeUpWorld
{
    private readonly LocalPlayer _player;

    public MenuSystems Menus { get; }
    public MadeUpServer Server { get; } = new();

    public MadeUpWorld(LocalPlayer player, GameContent content)
    {
        _player = player;
        player.Services.webSender.Line = Server.Stand;
        var progression = player.Progression;
        UnitArt.Know(content.Config.units.lineup.Keys.Select(id => BattleConfigBuilder.GetUnitConfiguration(progression.UnitProgression.GetUnit(id))));
        KalnLocalization.Init(progression, new GameConfigData(new NullLogger(), content.Config));
        Menus = new() { Player = progression, Campaign = new(player) };
        Menus.BattleMenus.Instead = (
            new(progression, content.Config, new(), Menus.viewCommandExecutor, Menus.BattleMenus.unitDeploymentHud, new NullLogger(), Menus: Menus),
            () =>
            {
                // The home page is opened, as some menus are hidden before a battle.
                if (Menus.tabs.Get()!.IsHidden()) Menus.viewCommandExecutor.ToHome(false);
                Menus.FlyoutManager.ShowGenericNonLocaMessage("A battle would begin", Menus.tabs.Get()!.SceneObject);
            });
    }

    /// <summary>Changes some answers of a part of the player's progression, for all callers that get it from the player.</summary>
    /// <param name="answer">Gets the operation's name and arguments, and returns the answer; null to ask the real one.</param>
    public void Answer<T>(Func<string, object?[], object?> answer) where T : class
    {
        var part = typeof(UserProgression).GetProperties().Single(it => it.PropertyType == typeof(T));
        var field = typeof(UserProgression).GetField($"<{part.Name}>k__BackingField", BindingFlags.Instance | BindingFlags.NonPublic)!;
        var real = (T)part.GetValue(_player.Progression)!;
        field.SetValue(_player.Progression, Answers.Create<T>(answer!, () => real));
    }
}
