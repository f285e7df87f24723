/*
 * Lets a developer exchange, create, link or share the account that this device plays with. The
 * callbacks in Elements read and write the private fields, and opening the page asks the server
 * for the lists it offers. Copying a state, beginning from a template and logging in from the
 * clipboard call WaitForServer, hand the change to Local and finish in End, which takes an error
 * text or null and the step to go on with. That step loads the menus again, so messages for the
 * new menus pass through OnceLoaded. Logins and registrations by name listen to onConnectCompleted
 * instead, and _stopWaiting removes that listener.
 */
using System.Collections;
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Changes the account of the player, if the server knows accounts.</summary>
public sealed class DebugAccountPanel : DebugPanel
{
    /// <summary>The beginning of the names of templates that were made to save and restore a state.</summary>
    private const string QuickSave = "Restore:";
    /// <summary>
    /// Asked before test players are made, because Make does not return to the present account: it
    /// ends by fetching and keeping the state of the last one created.
    /// </summary>
    private const string GoOnAsLast = "Do you want to go on as the last of these new players?";
    /// <summary>
    /// The chosen text goes to Cheat_StateTransfer as it is. "live" has to stay first: opening the
    /// page resets the choice to index 0, and the listed users are copied from index 0 whatever the
    /// choice says.
    /// </summary>
    private static readonly string[] _environments = ["live", "staging", "ci"];

    /// <summary>
    /// An index into _environments, not a value of the server.
    /// </summary>
    private int _environment;
    /// <summary>
    /// Mostly kept as typed; names, ids and days are trimmed or split where they are used. An
    /// Obstacle check and its action therefore have to treat the text alike.
    /// </summary>
    private string _userId = "", _template = "", _description = "", _name = "", _password = "", _days = "", _segments = "", _status = "";
    private List<PlayerTemplate> _templates = [];
    /// <summary>
    /// Holds no entry without a userId, since HandleOnOpened filters them out. The buttons in
    /// Elements rely on that when they pass the id on.
    /// </summary>
    private List<PrivilegedUser> _privilegedUsers = [];
    private bool _showsUsers = true, _showsTemplates = true;

    /// <summary>Stops waiting for an answer. Some names get no login, and a later login would be taken for their answer.</summary>
    private Action? _stopWaiting;

    public override string Name => "Other players";
    public override int Order => 8;
    public override bool IsThere => !IsInBattle && Local.Services.HasAccounts;

    /// <summary>
    /// Each read builds the list again. Inputs and the status text fetch their values through
    /// lambdas, but the buttons for users and templates are made from the lists as they are at that
    /// moment, so new answers appear only after another read. That is why Take ends with ShowAnew.
    /// </summary>
    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugInput("Id of a player", () => _userId, text => _userId = text),
        new DebugChoice("Where that player plays", _environments, () => _environment, index => _environment = index),
        new DebugButton("Paste the id", () => SetLiveUserId(Devices.Clipboard)),
        new DebugButton("Copy that player's state", () => CopyState(_userId.Trim(), _environments[_environment], "Could not load live user id"))
            { Question = "Do you want to replace all your progress by that of this player?", Obstacle = () => _userId.Trim().Length == 0 ? "Enter the id of a player." : null, IsDangerous = true },
        new DebugText(() => _status),
        new DebugToggle("Show live users", () => _showsUsers, isOn => _showsUsers = isOn),
        .. _privilegedUsers.Where(_ => _showsUsers).Select(it => new DebugButton($"Copy {it.description}", () => CopyState(it.userId!, _environments[0], "Failed loading user id"))
            { Question = $"Do you want to replace all your progress by that of {it.description} ({it.userId}, {it.role})?", IsDangerous = true }),
        new DebugButton("Copy the own login", ShareLogin) { Note = "Whoever has it has the account." },
        new DebugButton("Log in from the clipboard", LogIn) { IsDangerous = true, Note = "With the login that another device has copied." },
        new DebugButton("Begin as a new user", BeginAnew) { Question = "Do you want to start with a new user and restart the client?", IsDangerous = true },
        new DebugHeading("Accounts with a name"), new DebugInput("Name", () => _name, text => _name = text), new DebugInput("Password", () => _password, text => _password = text) { IsSecret = true },
        new DebugButton("Log in by name", () => WithName(Local.Services.PgConnect))
            { Question = "Do you want to switch to the existing user state? (remember to re-sync with server afterwards!)", Obstacle = FindMissingName, IsDangerous = true },
        new DebugButton("Register the name", () => WithName(Local.Services.PgRegisterUser)) { Obstacle = FindMissingName },
        new DebugButton("Link the social network", () =>
        {
            QMLogger.LogDebug("SettingsMenu::FBLogin pressed");
            Local.Services.FacebookConnect();
        }),
        new DebugButton("Link as on an Android phone", () => Menus.viewCommandExecutor.ConnectToGooglePlay(_ => ShowAnew(), automatic: false, null!, fake: true)) { Note = "With a made-up player; a second user who does so is offered the first one's game." },
        new DebugButton("Link as on an iPhone", () => Menus.viewCommandExecutor.ConnectToGameCenter(_ => ShowAnew(), automatic: false, null!, fake: true)),
        .. PlayerTemplateService.IsAvailable ? Templates : [],
        new DebugHeading("Players for tests"),
        new DebugInput("Days, such as 2027-03-01 2027-03-08", () => _days, text => _days = text), new DebugInput("Segments, such as group=lock", () => _segments, text => _segments = text),
        new DebugButton("For the advent calendar of 2024", () => MakeTestUsers([.. TestUser.AdventCalendar()])) { Question = GoOnAsLast, IsDangerous = true },
        new DebugButton("For the holiday calendar of 2024", () => MakeTestUsers([.. TestUser.HolidayCalendar()])) { Question = GoOnAsLast, IsDangerous = true },
        new DebugButton("Make a player for each day", MakeTestUsers) { Question = GoOnAsLast, Obstacle = FindWrongDay, IsDangerous = true, Note = "The last battle of each campaign is next, and their ids are written down." },
    ];

    /// <summary>Asks the server for states to start with: those of players who share theirs with developers, and templates.</summary>
    public override void HandleOnOpened()
    {
        // Opening the page gives up on a login that has not been answered. If it was answered
        // already, this removes a handler that is no longer there, which does nothing.
        _stopWaiting?.Invoke();
        // The number of answers still to come has to equal the number of requests sent below: two
        // with templates, one without. It is set before the first request, so an answer that comes
        // at once is counted correctly. Both variables belong to this opening, so late answers to
        // an earlier one do not count here.
        var (left, problem) = (PlayerTemplateService.IsAvailable ? 2 : 1, "");
        (_status, _name, _environment) = ("Refreshing...", Local.Services.GetLoginUser().pgUsername ?? "", 0);
        // A missing answer or list gives an empty list, while an error leaves the previous one in
        // place. Sorting follows the language of the device, as the descriptions are meant for
        // reading.
        Local.Services.gameEventTools.Cheat_ListStateTransferUsers((answer, error) => Take(error, "Failed to list privileged users!", () =>
            _privilegedUsers = [.. (answer?.privilegedUsers ?? []).Where(it => it.userId != null).OrderBy(it => it.description, StringComparer.CurrentCulture)]));
        if (!PlayerTemplateService.IsAvailable) return;
        // Hides the states made by quick saving: "Restore:1" is dropped, "Epic start" stays. An
        // entry without an id stays too, because null is not equal to true.
        PlayerTemplateService.ListPlayerTemplates(Local.Services.GetUserId(), (answer, error) => Take(error, "Failed to list player templates!", () =>
            _templates = (answer?.playerTemplates ?? []).FindAll(it => it.playerTemplateId?.StartsWith(QuickSave, StringComparison.Ordinal) != true)));

        // Takes the answers in whichever order they come. With two requests the first lowers left
        // from 2 to 1 and returns; the second reaches 0 and shows the page anew. Without errors
        // the status becomes empty, which removes "Refreshing...". If both fail, the text of the
        // later failure replaces the earlier one.
        void Take(Error? error, string failure, Action keep)
        {
            if (error == null) keep();
            else problem = $"{failure} {error.GetErrorMessage()}";
            if (--left > 0) return;
            _status = problem;
            ShowAnew();
        }
    }

    /// <summary>Sets the player whose state is to be copied next.</summary>
    public void SetLiveUserId(string userId) => _userId = userId.Trim();

    /// <summary>The states that developers have saved on the server for all.</summary>
    private IEnumerable<DebugElement> Templates =>
    [
        new DebugHeading("Templates"),
        new DebugToggle("Save and restore on all pages", Menus.Settings.ShouldShowQuickRestore, isOn =>
        {
            // Both steps are needed: the setting is what the toggle reads back, and the widget is
            // what appears or disappears now.
            Menus.Settings.SetShowQuickRestore(isOn);
            DebugWidget.Get<QuickRestoreWidget>(Menus).Show(isOn);
        }),
        new DebugToggle("Show templates", () => _showsTemplates, isOn => _showsTemplates = isOn),
        .. _templates.Where(_ => _showsTemplates).Select(it => new DebugButton($"Begin from {it.playerTemplateId}", () => BeginFrom(it.playerTemplateId ?? "")) { Question = $"Do you want to replace all your progress by {it.playerTemplateId}? {it.description}", IsDangerous = true }),
        new DebugInput("Name of a template", () => _template, text => _template = text), new DebugInput("What it is good for", () => _description, text => _description = text),
        new DebugButton("Keep this player as a template", () =>
        {
            // The name is read once, so the message names the template that was sent even if the
            // input is changed before the answer comes.
            var name = _template.Trim();
            PlayerTemplateService.SavePlayerTemplate(Local.Services.GetUserId(), name, _description, overwrite: true,
                error => End(error?.GetErrorMessage(), () => Menus.messagePopup.Get()!.Show($"{name} is kept.")));
        }) { Obstacle = () => _template.Trim().Length == 0 ? "Enter a name for the template." : null },
    ];

    /// <summary>
    /// GoOn has to come before OnceLoaded, which waits only while a loading is under way.
    /// OfferNewcomers looks at Menus.Player, and that has to be the player of the template by then,
    /// not the previous one.
    /// </summary>
    private void BeginFrom(string template)
    {
        WaitForServer();
        Local.BeginFrom(template, error => End(error, () =>
        {
            GoOn();
            OnceLoaded(() => OfferNewcomers(template));
        }));
    }

    /// <summary>Offers missing heroes for templates that have all heroes of a rarity, as new heroes may have joined the game since.</summary>
    private void OfferNewcomers(string template)
    {
        // "Uncommon" contains "Common" as well, so the last match is the right one.
        foreach (var rarity in Enum.GetValues<UnitRarity>())
            if (template.Contains($"{rarity}", StringComparison.Ordinal)) OnRarityTemplateApplied(template, rarity);
    }

    /// <summary>
    /// Reached for each rarity whose name stands in the template's name with the same upper and
    /// lower case. If the developer agrees, the missing units are unlocked, raised and equipped,
    /// and the result is saved under the same template name.
    /// </summary>
    private void OnRarityTemplateApplied(string template, UnitRarity rarity)
    {
        var units = Menus.Player.UnitProgression;
        // A configuration without a list of supported units counts as nothing missing, so no
        // question is asked.
        string[] missing = [.. Globals.Get()!.globalValues.supportedUnits?.Where(id => !units.HasUnitUnlocked(id)) ?? []];
        if (missing.Length == 0) return;
        Menus.messagePopup.Get()!.Show($"Rarity template outdated, missing {missing.Length} units. Do you want to update it now to have all unlocked?", cancel: true, okCallback: () =>
        {
            units.Cheat_UnlockAll();
            // The first missing unit supplies the step, ability level and rank for all missing
            // ones. Reading it needs the check for an empty array above.
            var step = units.GetMinProgressionLevelForRarity(rarity, missing[0]);
            units.Grow(missing, new(step, units.GetMaxAbilityLevelForProgressionIndex(step, missing[0]).GetValue(), units.GetMaxRankForProgressionIndex(step, missing[0])));
            // The cast goes by number, so UnitRarity and ItemRarity have to number their values
            // alike. The last argument rises by two for each rarity: 3 for number 0, 5 for 1, 7
            // for 2.
            units.Cheat_GenerateItemsToUnits(missing, (ItemRarity)rarity, 2 * (int)rarity + 3);
            MadeUpPlayer.Claim(Menus.Player);
            Menus.notificationView.ClearPendingNotifications();
            Globals.Get()!.Run(Save());
        });

        // Saving passes a user id and no state, so the server stores what it knows of that user.
        // The coroutine waits until the queue of events is empty; saved earlier, the template
        // could lack the units just added.
        IEnumerator Save()
        {
            while (Local.Services.GetGameEventQueueSize() > 0) yield return null;
            PlayerTemplateService.SavePlayerTemplate(Local.Services.GetUserId(), template, "", overwrite: true, error => Menus.viewCommandExecutor.ShowDevInfoNotification(
                error == null ? "Added all units to the template" : $"Failed saving update in template: {error.message}"));
        }
    }

    private void MakeTestUsers()
    {
        // Splits at the first "=" only: "group=lock a=b=c" gives group the value "lock" and a the
        // value "b=c". A name without "=" gets null. Of repeated names the first one counts;
        // without DistinctBy, ToDictionary would throw on them.
        var segments = _segments.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(it => it.Split('=', 2)).DistinctBy(it => it[0]).ToDictionary(it => it[0], it => it.ElementAtOrDefault(1));
        // Parse throws on a text that is no date, so FindWrongDay tests the same words with the
        // same culture beforehand. The doubled braces leave a literal placeholder: the day
        // "2027-03-01" gives the output text "2027-03-01 {userId}".
        MakeTestUsers([.. Days.Select(day => (Day: day, Date: DateTime.Parse(day, CultureInfo.InvariantCulture)))
            .Select(it => new TestUser { Year = it.Date.Year, Month = it.Date.Month, Day = it.Date.Day, Segments = segments, OutputText = $"{it.Day} {{userId}}" })]);
    }

    private string[] Days => _days.Split(' ', StringSplitOptions.RemoveEmptyEntries);
    /// <summary>
    /// Returns null if all is well, otherwise the message for the first wrong word: "2027-03-01
    /// 2027-02-30" gives "2027-02-30 is no day."
    /// </summary>
    private string? FindWrongDay() => Days.Length == 0 ? "Enter a day." : Array.Find(Days, day => !DateTime.TryParse(day, CultureInfo.InvariantCulture, out _)) is { } wrong ? $"{wrong} is no day." : null;

    /// <summary>
    /// The calendars and the typed days all end here. The work is a coroutine, since creating the
    /// accounts takes many frames or answers of the server.
    /// </summary>
    private void MakeTestUsers(List<TestUser> users)
    {
        var file = SaveLoad.fullFilenameResolver.GetFullFilename("tools_output/test-users.txt");
        QMFileUtil.CreateDirectoryForFile(file);
        Work(Make());

        IEnumerator Make()
        {
            // The steps below have to wait for this one to finish, because they fetch and keep the
            // state of whichever account is current then.
            yield return new TestUserUtils(Local).CreateTestUsers(users, file);
            // The player continues with the last account.
            Local.FetchFirstState();
            Local.Keep();
            KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Resetting user done");
            // The file is read after the menus have loaded, and its path is put behind its content
            // so that the developer can find it.
            End(null, () =>
            {
                LoadAnew();
                OnceLoaded(() => Menus.messagePopup.Get()!.Show($"{File.ReadAllText(file)}{file}"));
            });
        }
    }

    /// <summary>
    /// The name is trimmed here and in WithName, the password in neither, as blanks may belong to
    /// it. A name of blanks is refused; a password of blanks is not.
    /// </summary>
    private string? FindMissingName() => _name.Trim().Length == 0 || _password.Length == 0 ? "Enter a name and a password." : null;

    /// <summary>
    /// Runs a login or a registration, both of which report through the same event. A refusal is
    /// shown; a success shows nothing here.
    /// </summary>
    private void WithName(Action<string, string> use)
    {
        // Kept in a variable so that the handler is removed from the same object it was added to,
        // even if Local has other services by then.
        var services = Local.Services;
        // Removes the listener of the previous attempt first, so one answer can't be reported
        // twice. The new listener is added before the request is made, in case the answer comes at
        // once.
        _stopWaiting?.Invoke();
        _stopWaiting = () => services.onConnectCompleted -= Tell;
        services.onConnectCompleted += Tell;
        use(_name.Trim(), _password);
        // The request has its own copy of the text by now, so the input can be emptied without
        // waiting for the answer.
        _password = "";

        void Tell(Error? refusal)
        {
            services.onConnectCompleted -= Tell;
            if (refusal != null) Menus.messagePopup.Get()!.Show($"It did not work: {refusal.GetErrorMessage()}");
        }
    }

    private void ShareLogin()
    {
        // The pattern treats null and an empty text alike: there is nothing to share.
        if (Menus.Player.DebugProgression.GetLoginInfoToShare() is not { Length: > 0 } login) Menus.messagePopup.Get()!.Show("This build does not tell it.");
        else
        {
            Menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, login);
            Menus.viewCommandExecutor.ShowDevInfoNotification("Copied login info to clipboard.");
        }
    }

    /// <summary>
    /// Used for the typed id and for the listed users; failure is the beginning of the message. An
    /// error gives "Failed loading user id: ..." to End, while null tells End that all went well,
    /// with GoOn as the next step.
    /// </summary>
    private void CopyState(string id, string environment, string failure)
    {
        Menus.messagePopup.Get()!.Show("Loading user id");
        WaitForServer();
        // The server decides whether the developer may do that.
        Local.TakeState(answer => Local.Services.gameEventTools.Cheat_StateTransfer(id, environment, answer), error => End(error == null ? null : $"{failure}: {error}", GoOn));
    }

    /// <summary>Loads the menus again, and drops the notifications for the previous player.</summary>
    private void GoOn()
    {
        Menus.notificationView.ClearPendingNotifications();
        LoadAnew();
    }

    /// <summary>Runs an action after the menus are loaded. A message that is shown earlier would be removed with the old ones.</summary>
    private static void OnceLoaded(Action say)
    {
        // The first check happens when the coroutine starts, so the caller has to start the
        // loading before. Otherwise the action runs without any wait.
        Globals.Get().Run(Wait());

        IEnumerator Wait()
        {
            while (Loader.IsLoading()) yield return null;
            say();
        }
    }

    private void LogIn()
    {
        // Stays null if the text is no valid JSON, and also if the clipboard is empty or holds the
        // JSON word null, for which the library returns null instead of throwing. The check below
        // covers all of these.
        UserDebugLoginInfo? login = null;
        try
        {
            login = JsonConvert.DeserializeObject<UserDebugLoginInfo>(Devices.Clipboard);
        }
        catch (JsonException)
        {
            // The message below reports the mistake, but does not repeat the clipboard's content.
        }
        if (login == null)
        {
            Menus.notificationView.ShowDevErrorNotification("Clipboard data is not login information.");
            return;
        }
        Menus.messagePopup.Get()!.Show($"Do you want to login as userId: {login.userId}?", cancel: true, okCallback: () =>
        {
            // A text that is not empty is a refusal, and the present player goes on. WaitForServer
            // is called only after this check, so a refusal leaves no waiting behind that End
            // would have to finish.
            if (Menus.Player.DebugProgression.LoginAsOtherUser(login) is { Length: > 0 } refusal)
            {
                Menus.notificationView.ShowDevErrorNotification(refusal);
                return;
            }
            // The next state belongs to another player, so it can't be compared with this one.
            Local.Services.SkipNextDiscrepancyCheck();
            WaitForServer();
            // The login only changes who is asking. The state of the other player arrives with the
            // next synchronisation, so the menus are loaded again after it.
            Local.AfterNextSync(error => End(error, GoOn));
        });
    }

    private void BeginAnew()
    {
        // The new user has to be created and kept before quitting, as nothing after that is sure
        // to run.
        Local.CreateNewUser();
        Local.Keep();
        KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Quitting game to reload new user");
        QuitUtil.QuitApplication();
        // Reached only if QuitApplication returns; it tells the developer to restart by hand.
        QMLogger.LogError("Restart client to start with new user Id");
    }
}
