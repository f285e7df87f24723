/*
 * Builds two small screens in code and tests them through their buttons and labels. Before a test,
 * Init registers a mock in place of NetworkClient and then creates the first screen, which gets
 * its client from DependencyInjector when it starts. The tests press a button, wait for its effect
 * and compare a text, and Clear removes the screens afterwards.
 */
using System.Collections;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Sends requests to a server that does not exist.</summary>
public class NetworkClient
{
    public virtual string SendServerRequest(string request) => throw new IOException("Server unavailable");
}

/// <summary>
/// Has to be registered as NetworkClient, not under its own type, since the injector goes by the
/// exact type of the field.
/// </summary>
public sealed class MockNetworkClient : NetworkClient
{
    public string mockRequest = "", mockResponse = "";

    public override string SendServerRequest(string request)
    {
        mockRequest = request;
        return mockResponse;
    }
}

/// <summary>Opens another screen, and shows the server's answer.</summary>
public sealed class FirstScreen : Behaviour
{
    [Inject] private NetworkClient _networkClient = null!;
    private SceneObject _secondScreenPrefab = null!;
    private TextLabel _responseText = null!;

    public static FirstScreen Create()
    {
        var it = Stack(Layer("UI tests"), style: "sheet").SceneObject.Add<FirstScreen>();
        it.SceneObject.Name = nameof(FirstScreen);
        it._responseText = Shape.New<TextLabel>("Text-Response", "body", it);
        Act("Second screen", "button", it, it.OpenSecondScreen).SceneObject.Name = "Button-OpenSecondScreen";
        Act("Ask the server", "button", it, it.SendNetworkRequest).SceneObject.Name = "Button-NetworkRequest";
        it._secondScreenPrefab = Stack(it.Transform.Parent!, style: "sheet").SceneObject;
        // The prefab stays switched off, or the tests would take it for an opened second screen.
        it._secondScreenPrefab.SetActive(false);
        it._secondScreenPrefab.Name = nameof(SecondScreen);
        it._secondScreenPrefab.Add<SecondScreen>();
        Shape.New<TextLabel>("Text", "body", it._secondScreenPrefab).Text = "Second screen";
        // The button gets no action here: OpenSecondScreen adds it to the copy, so that closing
        // destroys the copy and not the prefab.
        Shape.New<Button>("Button-Close", "button", it._secondScreenPrefab);
        return it;
    }

    public void OpenSecondScreen()
    {
        var opened = Clone(_secondScreenPrefab, Transform.Parent);
        // The tests find the screen by the path "SecondScreen/Text", so the copy needs the exact
        // name.
        opened.Name = _secondScreenPrefab.Name;
        var screen = opened.Get<SecondScreen>()!;
        opened.GetInChildren<Button>(inactive: true)[0].Clicked.Add(screen.Close);
        opened.SetActive(true);
    }

    public void SendNetworkRequest() => _responseText.Text = _networkClient.SendServerRequest("i_need_data");

    protected override void OnStarted() => DependencyInjector.Inject(this);
}

public sealed class SecondScreen : Behaviour
{
    public void Close() => Destroy(SceneObject);
}

/// <summary>Shows how tests of screens are written, with two small screens.</summary>
public sealed class UITestExample : UITest
{
    private MockNetworkClient _mockNetworkClient = null!;
    private FirstScreen _screen = null!;

    [UISetUp]
    public IEnumerator Init()
    {
        _mockNetworkClient = new();
        DependencyInjector.ReplaceComponent<NetworkClient>(_mockNetworkClient);
        _screen = FirstScreen.Create();
        yield return null;
    }

    /// <summary>
    /// The prefab and its copies lie beside the first screen, not below it, so the canvas above
    /// them is destroyed instead of the screen alone.
    /// </summary>
    [UITearDown]
    public void Clear() => Destroy(_screen.SceneObject.GetInParents<Canvas>()!.SceneObject);

    [UITest]
    public IEnumerator SecondScreenCanBeOpenedFromTheFirstOne()
    {
        yield return WaitFor(new ObjectAppeared<FirstScreen>());
        yield return Press("Button-OpenSecondScreen");
        yield return WaitFor(new ObjectAppeared<SecondScreen>());
        yield return AssertLabel("SecondScreen/Text", "Second screen");
        yield return Press("Button-Close");
        yield return WaitFor(new ObjectDisappeared<SecondScreen>());
    }

    [UITest]
    public IEnumerator SuccessfulNetworkResponseIsDisplayedOnTheFirstScreen()
    {
        yield return WaitFor(new ObjectAppeared<FirstScreen>());
        // The mock reads the answer at the moment of the request, so it is set before the button
        // is pressed.
        _mockNetworkClient.mockResponse = "Success!";
        yield return Press("Button-NetworkRequest");
        yield return AssertLabel("FirstScreen/Text-Response", "Success!");
    }

    /// <summary>Shows the report of a failed test.</summary>
    [UITest(IsOnlyByName = true)]
    public IEnumerator FailingBoolCondition()
    {
        yield return WaitFor(new ObjectAppeared("FirstScreen"));
        var first = FindUIElement<FirstScreen>(nameof(FirstScreen));
        // Nothing here switches the screen off, so the wait gives up after WaitTimeout, 2 seconds,
        // and throws the exception that the report shows.
        yield return WaitFor(new BoolCondition(() => !first.Enabled));
    }
}
