using System.Reflection;
using Art;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The menus of a made-up player, without a game around them. Whatever the player cannot get into can be made up as well: how the server answers, and single answers
/// of the progressions. All else stays real, so that a screen shows what it would show then.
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
                // Some have gone for the battle already.
                if (Menus.tabs.Get()!.IsHidden()) Menus.viewCommandExecutor.ToHome(false);
                Menus.FlyoutManager.ShowGenericNonLocaMessage("A battle would begin", Menus.tabs.Get()!.SceneObject);
            });
    }

    /// <summary>From now on a part of the player's progression answers some questions in another way, to whoever asks the player for it.</summary>
    /// <param name="answer">Receives the operation's name and arguments. None leaves it to the real one.</param>
    public void Answer<T>(Func<string, object?[], object?> answer) where T : class
    {
        var part = typeof(UserProgression).GetProperties().Single(it => it.PropertyType == typeof(T));
        var field = typeof(UserProgression).GetField($"<{part.Name}>k__BackingField", BindingFlags.Instance | BindingFlags.NonPublic)!;
        var real = (T)part.GetValue(_player.Progression)!;
        field.SetValue(_player.Progression, Answers.Create<T>(answer!, () => real));
    }
}
