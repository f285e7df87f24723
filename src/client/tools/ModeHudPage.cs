/*
 * Shows the interface elements of the game modes without running a battle. Open picks one entry of
 * the display table by the sheet's index and passes it the pool and tooltips of newly created
 * menus. The entry then builds its hud through Create and plays the calls that a battle would
 * make, in the order initialize, show, update. Waves, Turns and Deploy hold the steps that several
 * entries share, and Fighter and Hero make the units.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows what game modes add to the interface of their battles, one on each sheet, and the offers in the middle of a battle.</summary>
internal sealed class ModeHudPage : GalleryPage
{
    public override string Name => "modes";
    public override int Order => 63;

    /// <summary>
    /// The order matters, as entries pick by position: the first hero is the required one and the
    /// only one of its faction in a deployment, the first three are offered or fighting, and the
    /// last two count as lost.
    /// </summary>
    private static readonly string[] _units = ["sarmaAlmoric", "nhorvCaldrek", "gorruRhovan", "vessiDrostan", "azvarMarrowin"];

    private static readonly (string Name, Action<IWidgetPool, ITooltipManager> Show)[] _displays =
    [
        ("Waves", (pool, tooltips) => Waves(Create<WavesProgressHud>(pool, tooltips))),
        ("Legendary event", (pool, tooltips) =>
        {
            // This hud is also a WavesProgressHud, so the shared helper can fill in the waves
            // before the score is shown. The update to 420 then moves the score from the 300 it
            // started with, out of 1,000.
            var hud = Create<LegendaryEventBattleIngameHud>(pool, tooltips);
            Waves(hud);
            hud.Show(300, 1000);
            hud.UpdateCurrentScore(420);
        }),
        ("Survival", (pool, tooltips) =>
        {
            var hud = Create<SurvivalBattleIngameHud>(pool, tooltips);
            // Init has to supply the battle query before Show and the turn calls. The query
            // answers that player 1 is current and that a human plays; other questions get null.
            hud.Init(300, 1500, 20, () => { }, Answers.Create<IVisualBattleQuery>((question, _) => question switch
            {
                nameof(IVisualBattleQuery.GetCurrentPlayerId) => (PlayerId)1, nameof(IVisualBattleQuery.IsHumanPlaying) => true, _ => null,
            }), Answers.Create<IFeatureUnlocker>(),
                Answers.Create<IStateMachineActions>());
            // Integer division gives three turns to each rarity: turns 0 to 2 the first, 3 to 5
            // the second, 6 to 8 the third. The dictionary lists one hero at 4 and two at 6, so
            // both a single entry and a group can be seen.
            hud.Show([2, 4, 6, 8], [.. Enumerable.Range(0, 9).Select(turn => (Rarity)(turn / 3))], new Dictionary<int, List<string>> { [4] = [_units[0]], [6] = [_units[1], _units[2]] }, 2, 15, (_, _) => { }, (_, _) => { },
                () => { });
            Turns(hud);
            // All three score events name the same entity, to show how the hud deals with several
            // of them for one unit at once.
            hud.ScheduleScoreEvent(ScoreEventType.Damage, 40, (EntityId)7);
            hud.ScheduleScoreEvent(ScoreEventType.Damage, 25, (EntityId)7);
            hud.ScheduleScoreEvent(ScoreEventType.Kill, 100, (EntityId)7);
            hud.ShowReinforcementPoints(3);
            hud.HandleOnNextWaveClicked();
        }),
        ("Treasure beach", (pool, tooltips) =>
        {
            var hud = Create<TreasureBeachHud>(pool, tooltips);
            hud.Init(TestDouble.New<TestViewCommandExecutor>().Object, null, null);
            hud.Show(5, Answers.Create<ILootBattleState>());
            hud.ShowNextWave(Answers.Create<ITreasureBeachWaveModel>((_, _) => _units.Select(id => new TreasureBeachEnemyModel(id, Answers.Create<IUnitModel>())).ToList()));
            // Runs on the hud itself, since the rewards need pauses and the entry has to return at
            // once.
            hud.Run(Fly());

            // The rewards fly one after the other, or they would hide each other.
            IEnumerator Fly()
            {
                foreach (var kind in (ResourceType[])[ResourceType.gold, ResourceType.gems])
                {
                    // The start is the middle of the display, so the flight can be followed at any
                    // window size.
                    hud.ShowFlyingRewards(Reward.ForResource(kind, 10), new(Display.Size / 2, 0));
                    yield return new WaitSeconds(1);
                }
            }
        }),
        ("Guild boss", (pool, tooltips) =>
        {
            var hud = Create<GuildBossHud>(pool, tooltips);
            hud.Init();
            // Starts at 60,000 of 90,000 so that the update to 41,500 shows a drop in health.
            hud.Show(_units[3], 4, 90_000, 60_000);
            hud.UpdateRemainingHealth(41_500);
        }),
        ("Guild war", (pool, tooltips) => Create<GuildWarInBattleHud>(pool, tooltips).Show(new(() => TimeSpan.FromSeconds(95)))),
        ("Replay for developers", (pool, tooltips) =>
        {
            var hud = Create<ReplayHud>(pool, tooltips);
            // The steps begin at 40 and the next call lowers them to 39, so the counter is seen
            // after a change.
            hud.Show(_ => { }, () => { }, _ => { }, _ => { }, 40);
            hud.UpdateRemainingSteps(39);
            hud.ShowNextStep("#1 AddUnitMessage(sarmaAlmoric)");
        }),
        ("Replay", (pool, tooltips) =>
        {
            var hud = Create<UserReplayHud>(pool, tooltips);
            hud.Show(() => { }, () => { });
            hud.UpdateUi(false, false, false, false);
        }),
        ("Drafting", (pool, tooltips) =>
        {
            var hud = Create<UnitDraftingHud>(pool, tooltips);
            hud.Init(tooltips);
            // The three groups are cut from the same five units. The heroes on offer get the
            // numbers 0 to 2, and with them rising rarity, stars and power: 250, 290 and 330.
            hud.Show(new()
            {
                DraftMode = DraftMode.Standard, UnitsToChooseFrom = [.. _units.Take(3).Select((id, i) => new UnitDraftToChooseFrom(Hero(id, i), i))], UnitIdsThatDied = [_units[3], _units[4]],
                RemainingUnitIds = [_units[0], _units[1]], ReinforcementPointAmount = 4, ReinforcementShieldAmount = 2, RerollCost = 1, CanReroll = true,
            }, _ => { }, () => { });
        }),
        ("Who fights", (pool, tooltips) => Deploy(pool, tooltips, new())),
        ("Who fights where somebody has to", (pool, tooltips) => Deploy(pool, tooltips, new() { campaign = new() { Restrictions = new() { RequiredUnits = [_units[0]], RequiredFactions = ["Sarmanites"] } } })),
        ("Who fights in a hero's event", (pool, tooltips) => Deploy(pool, tooltips, new()
        {
            linearHeroEvent = new()
            {
                HeroId = _units[0], MaxRarity = Rarity.Epic,
                BattleObjectives =
                [
                    new(new() { ObjectiveType = BattleObjectiveType.NoDamageTakenByAnyHero, Score = 20 }, true),
                    new(new() { ObjectiveType = BattleObjectiveType.Faction, ObjectiveTarget = "Sarmanites", Score = 10 }, false),
                ],
            },
        })),
        ("Who fights for a new hero", (pool, tooltips) => Deploy(pool, tooltips, new()
        {
            heroReleaseEvent = new()
            {
                FactionId = "Sarmanites", UnitModel = Fighter(_units[0], 0),
                PossibleReward = new() { Reward = Reward.ForResource(ResourceType.scorePoints, 1), Source = LootSource.LiveEvent, Probability = 10, MinAmount = 1, MaxAmount = 28 },
            },
        })),
        ("Who fights beside a machine", (pool, tooltips) => Deploy(pool, tooltips, new() { supportsMachinesOfWar = true })),
        ("Legendary objectives", (pool, tooltips) =>
        {
            var screen = Create<LegendaryEventBattleIngameHud>(pool, tooltips);
            Waves(screen);
            // Without a finished layout for this widget, a template of 110 by 110 is made once,
            // and the pool hands out the four instances from it.
            var template = PoolableWidget.CreateTemplate<LegendaryEventObjectiveWidget>(screen, 110, 110);
            var kinds = (BattleObjectiveType[])[BattleObjectiveType.UseNoSummons, BattleObjectiveType.MinHits, BattleObjectiveType.HasNoRangedAttack, BattleObjectiveType.Acing];
            for (var i = 0; i < 4; i++)
            {
                var widget = pool.GetInstance(GuiId.GameHud, template, screen.Transform);
                // Centres the row: the factors -1.5, -0.5, 0.5 and 1.5 give -225, -75, 75 and 225.
                // At a width of 110 this leaves gaps of 40.
                Pieces.At(widget, Engine.Align.MiddleCenter, (i - 1.5f) * 150, 0, 110, 110);
                widget.Init(tooltips);
                // Each index shows another case: 0 is open, 1 was completed earlier, 2 and 3 have
                // just been completed. Only 2 is set up as in a battle, and it is clicked as well
                // to show its reaction.
                widget.Setup(new() { Objective = new() { ObjectiveType = kinds[i], ObjectiveTarget = "3", Score = 40 }, IsCompleted = i == 1, WasJustCompleted = i > 1 }, isInBattle: i == 2);
                if (i == 2) widget.OnClicked();
            }
        }),
        ("Tooltip", (pool, tooltips) =>
        {
            // The tooltip needs something to point at, so a replay hud is shown first and lends
            // its button.
            var hud = Create<UserReplayHud>(pool, tooltips);
            hud.Show(() => { }, () => { });
            tooltips.ShowHeroGrid(hud.NextStepButton.SceneObject, ArrowPosition.Down,
            [
                new(title => title.SetRawText("Fighting"), [.. _units.Take(3).Select(id => new DynamicTooltipUnitGrid.UnitData(id))]),
                new(title => title.SetRawText("Lost"), [.. _units.Skip(3).Select(id => new DynamicTooltipUnitGrid.UnitData(id, false))]),
            ]);
        }),
    ];

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        sheet.Count = _displays.Length;
        // The clamp keeps an index outside the table, below or above, on the nearest real entry
        // instead of throwing.
        var (name, show) = _displays[Math.Clamp(sheet.Index, 0, _displays.Length - 1)];
        sheet.Caption = name;
        var menus = CreateMenus();
        show(menus.WidgetPool, menus.TooltipManager);
    }

    /// <summary>
    /// Adds the screen to a new object with a RectTransform and hands over the services before
    /// returning it, so that callers can go straight on to Init or Show.
    /// </summary>
    private static T Create<T>(IWidgetPool pool, ITooltipManager tooltips) where T : Screen
    {
        var hud = new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>();
        hud.InitServices(pool, tooltips, null);
        return hud;
    }

    /// <summary>
    /// The waves have to be shown before the turns can be played on them.
    /// </summary>
    private static void Waves(WavesProgressHud hud)
    {
        hud.Show([2, 5, 7], (_, _) => { }, (_, _) => { }, () => { });
        Turns(hud);
    }

    /// <summary>
    /// Moves to turn 3, the enemy before the player, and then completes 2, the first entry in the
    /// wave lists of both callers. A list without a 2 would need another value here.
    /// </summary>
    private static void Turns(WavesProgressHud hud)
    {
        hud.HandleNewEnemyTurnStarted(3);
        hud.HandleNewPlayerTurnStarted(3);
        hud.CompleteWave(2);
    }

    /// <summary>Shows the deployment of three to four heroes with 40 points of power each, against a limit of 160.</summary>
    private static void Deploy(IWidgetPool pool, ITooltipManager tooltips, GameModeSpecificUnitDeploymentHudOptions options)
    {
        // Writes into the caller's object, so each display passes one of its own.
        options.enemyPower = 160;
        var hud = Create<UnitDeploymentHud>(pool, tooltips);
        // The difficulty falls from 3 as the second argument nears the first. With 160 and 120 it
        // is 3 - 360 / 160 = 1 in integers, and with two equal values 0. The first argument must
        // not be 0.
        hud.Init(pool, tooltips, Answers.Create<IKalnLogger>(), Answers.Create<IUnitProgression>((question, arguments) => question switch
        {
            nameof(IUnitProgression.GetDifficultyIndexForPower) => 3 - (int)arguments[1] * 3 / (int)arguments[0],
            nameof(IUnitProgression.IsFactionUnlocked) => true,
            _ => null,
        }));
        hud.SetCallbacks(Answers.Create<IDeploymentHudCallbacks>());
        // Five heroes are on offer for three to four places, so some are left to choose from.
        hud.Show([.. _units.Select(Fighter)], 3, 4, options);
    }

    /// <summary>
    /// Only the first hero belongs to the Sarmanites, so the displays that ask for this faction
    /// have heroes that fit and heroes that do not.
    /// </summary>
    private static IUnitModel Fighter(string id, int number) => Hero(id, number, 40, number < 1 ? "Sarmanites" : "Nhorvane");
    private static IUnitModel Hero(string id, int number) => Hero(id, number, 250 + 40 * number, "");

    /// <summary>
    /// The number sets the rarity by a plain cast, which is not checked, and the stars as number +
    /// 1. It starts at 0, so the first hero has one star.
    /// </summary>
    private static IUnitModel Hero(string id, int number, int power, string faction) => TestDouble.New<TestUnitModel>(it =>
    {
        (it.Id, it._GetRarity, it._Power, it._CurrentStarLevel) = (id, (UnitRarity)number, power, number + 1);
        it._Properties.FactionId = faction;
    }).Object;
}
