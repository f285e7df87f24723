using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the passing parts of a battle's interface without a battle: the buttons of abilities, the announcements of turns, and the words that rise from units and tiles.</summary>
internal sealed class BattleWordsPage : GalleryPage
{
    private static readonly (ActiveAbilityType Type, int? Ammo, int Cooldown)[] _own =
        [(ActiveAbilityType.NormalAttack, null, 0), (ActiveAbilityType.Heal, null, 0), (ActiveAbilityType.ChainLightning, null, 0), (ActiveAbilityType.ForHonor, null, 2)];
    private static readonly (ActiveAbilityType Type, int? Ammo, int Cooldown)[] _machine = [(ActiveAbilityType.RocketBarrage, 1, 0), (ActiveAbilityType.ChainLightning, 6, 0)];

    /// <summary>The shots that the machine has left.</summary>
    private const int Left = 3;

    public override string Name => "battlewords";
    public override int Order => 62;

    /// <summary>
    /// The sheet's index picks an entry, and only that entry's action runs. Where actions are
    /// joined with +, they are called one after the other with the same place, which shows how
    /// words at one spot get along; the cast is there because C# cannot add bare method groups.
    /// </summary>
    private static readonly (string Name, Action<KalnGameHud, FlyoutManager> Show)[] _sheets =
    [
        ("Abilities of a hero", (hud, _) => Abilities(hud, _own)), ("Abilities of a machine", (hud, _) => Abilities(hud, _machine)),
        ("Abilities that are blocked", (hud, _) => Abilities(hud, _own, it => it.Block(EffectType.Taunted_CantUseAbility))),
        ("The player's turn", (hud, _) => hud.ForceShowTurnChangedPopup(isHumanPlayer: true)), ("The enemy's turn", (hud, _) => hud.ForceShowTurnChangedPopup(isHumanPlayer: false)),
        ("Heroes who have grown", (hud, _) => hud.ShowRarityUp(Rarity.Rare)), ("Bombs close in", (hud, _) => hud.ShowEndBombardment()),
        ("Blows", (_, flyouts) => All(
            at => flyouts.ShowHpAndArmorAndShieldChange(84, 0, 0, at, false, false, false, null), at => flyouts.ShowHpAndArmorAndShieldChange(31, 22, 0, at, false, false, false, DamageType.Magical, isFriend: false),
            at => flyouts.ShowHpAndArmorAndShieldChange(12, 0, 40, at, false, false, false, null), at => flyouts.ShowHpAndArmorAndShieldChange(9, 0, 0, at, true, false, false, null),
            at => flyouts.ShowHpAndArmorAndShieldChange(-45, 0, 0, at, false, false, true, null), flyouts.ShowCriticalAttack, flyouts.ShowMissed, flyouts.ShowFled,
            (Action<Vector3>)flyouts.ShowCriticalAttack + flyouts.ShowOverkillAttack, at => flyouts.ShowRefill(100, at))),
        ("Blows of one who strikes often", (_, flyouts) => All((Action<Vector3>)flyouts.ShowCriticalAttack + flyouts.ShowCriticalAttack + flyouts.ShowCriticalAttack)),
        ("Points and tiles", (_, flyouts) => All(at => flyouts.ShowScore(at, 250), at => flyouts.ShowTileFlyout(text => text.Term = "UI/BattleFlyout_NoActionsLeft", KalnVisuals.UnitEffectSprite(EffectType.Fire)!, at),
            at => flyouts.ShowGenericDebugBattleMessage("A developer's note", at))),
        ("Answers to taps", (_, flyouts) => All(flyouts.ShowNoActionsLeft, flyouts.ShowEnemyTurn, flyouts.ShowSelectEnemy, flyouts.ShowSelectFriend)),
        ("Answers to blows that are refused", (_, flyouts) => All(at => flyouts.ShowNoTargetsInfRange(at, forHudUi: false), flyouts.ShowNobodyToStrike,
            at => flyouts.ShowCannotStrike(at, CannotStrike.Crowded), at => flyouts.ShowCannotStrike(at, CannotStrike.CrowdedThere), at => flyouts.ShowCannotStrike(at, CannotStrike.Taunted), at => flyouts.ShowCannotStrike(at, CannotStrike.NotBeside))),
        ("Answers to blows from a chosen tile", (_, flyouts) => All(at => flyouts.ShowCannotStrike(at, CannotStrike.FarThere), at => flyouts.ShowCannotStrike(at, CannotStrike.HiddenThere), at => flyouts.ShowCannotStrike(at, CannotStrike.NotThere), at => flyouts.ShowCannotStrike(at, CannotStrike.FarThere, isOtherTileMarked: true))),
        ("Answers to moves that are refused", (_, flyouts) => All(at => flyouts.ShowCannotGo(at, CannotGo.Far), at => flyouts.ShowCannotGo(at, CannotGo.Taken), at => flyouts.ShowCannotGo(at, CannotGo.Moved))),
    ];

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        (sheet.Count, sheet.Bare) = (_sheets.Length, true);
        // An index outside the table shows the nearest entry instead of throwing.
        var (name, show) = _sheets[Math.Clamp(sheet.Index, 0, _sheets.Length - 1)];
        sheet.Caption = name;
        sheet.Controls = [new DebugButton("Again", sheet.Again)];
        // Looks straight down from a height of 20 without perspective, so the x and z given by All
        // are directly the places across and up the picture.
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Transform.Position, camera.Transform.LocalAngles, camera.Orthographic, camera.Size) = (new(0, 20, 0), new(90, 0, 0), true, 12);
        var flyouts = FlyoutManager.Create();
        // The flyouts belong to this page's scene and must not outlive it.
        flyouts.SceneObject.KeepAcrossScenes = false;
        flyouts.SetupBattle(camera);
        var hud = Pieces.Layer("Hud").Add<KalnGameHud>();
        hud.Init(new() { FlyoutManager = flyouts }, flyouts, new(), Answers.Create<IFeatureUnlocker>());
        // The question is the name of the member called, and a property is asked for by its
        // getter, hence the get_ before Options. Every other question is answered with null.
        hud.SetupBattle(Answers.Create<IGameModeSource>((question, _) => question == "get_" + nameof(IGameModeSource.Options) ? new GameModeOptions() : null), new(), new(), new());
        // The cooldown is read from the ability in the second argument, so the cast depends on the
        // order of that method's parameters. The ammunition is the same Left that Abilities
        // compares with, which keeps the count and the state of the buttons in agreement.
        hud.SetVisualBattleQuery(Answers.Create<IVisualBattleQuery>((question, arguments) => question switch
        {
            nameof(IVisualBattleQuery.GetCurrentAbilityCooldown) => ((IUnitAbility)arguments[1]).CooldownTurns, nameof(IVisualBattleQuery.GetPlayerAmmoFromMachine) => Left, _ => null,
        }));
        hud.InitAbilitySelectionHud(new());
        hud.Show();
        show(hud, flyouts);
    }

    /// <summary>
    /// Makes fresh abilities for each call and sets their state by hand, as no battle runs that
    /// would do it. The optional change is applied last, before the HUD sees the list.
    /// </summary>
    private static void Abilities(KalnGameHud hud, (ActiveAbilityType Type, int? Ammo, int Cooldown)[] shown, Action<IUnitAbility>? change = null)
    {
        List<IUnitAbility> abilities = [];
        foreach (var (type, ammo, cooldown) in shown)
        {
            UnitAbility ability = new(type, TargetingOptions.KalnNormalAttackOptions, new(1), new(), cooldown, ammo);
            ability.ActiveAbility!.UpdateCooldown(cooldown);
            // A comparison with null is false, so an ability without ammunition counts as
            // supplied. With 3 left, a need of 1 is met and a need of 6 is not.
            ability.ActiveAbility.UpdateHasEnoughAmmo(!(ammo > Left));
            // The regular attack is spared, so the sheet of blocked abilities shows one usable
            // button beside the blocked ones.
            if (!ability.IsRegularAttack) change?.Invoke(ability);
            abilities.Add(ability);
        }
        hud.ShowAbilitySelectionHudAndSelect(new Entity((EntityId)1), null!, abilities);
    }

    /// <summary>Shows several side by side, as they would cover one another at the same place.</summary>
    private static void All(params Action<Vector3>[] show)
    {
        // Fills two columns, 9 apart, row by row from the top, with whole-number division choosing
        // the row. i = 5 stands at x = 4.5 and z = 9.5 - 2 * 4 = 1.5, and ten entries reach down
        // to z = -6.5.
        for (var i = 0; i < show.Length; i++) show[i](new(i % 2 * 9 - 4.5f, 0, 9.5f - i / 2 * 4));
    }
}
