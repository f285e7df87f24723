using System.Collections;
using System.Diagnostics;
using System.Reflection;
using Engine;

namespace KalnClient;

/// <summary>Marks a test of the screens: a public method without arguments that returns nothing, or the steps of the test.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class UITestAttribute : Attribute
{
    /// <summary>Whether the test only runs if it is asked for by its name.</summary>
    public bool IsOnlyByName { get; init; }
}

/// <summary>Marks a method that runs before each test of its class.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class UISetUpAttribute : Attribute;

/// <summary>Marks a method that runs after each test of its class.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class UITearDownAttribute : Attribute;

/// <summary>
/// The base of tests that use the screens as a player does: they wait for elements, press buttons and read texts. Each test has an object of its own, which <see cref="TestsRunner"/> creates.
/// </summary>
public abstract class UITest : Behaviour
{
    public const float WaitTimeout = 2;
    public const int WaitIntervalFrames = 10;

    protected override void OnCreated() => SceneObject.KeepAcrossScenes = true;

    public IEnumerator RunTest(MethodInfo method)
    {
        yield return null;
        yield return Run<UISetUpAttribute>();
        yield return InvokeMethod(method);
        yield return Run<UITearDownAttribute>();
        Destroy(SceneObject);
    }

    protected Routine WaitFor(Condition condition) => Run(WaitForInternal(condition, new StackTrace(1, true)));
    protected Routine AssertLabel(string id, string text) => WaitFor(new LabelAppeared(id, text));

    protected Routine LoadScene(string name)
    {
        SceneLoader.LoadScene(name);
        return WaitFor(new SceneLoaded(name));
    }

    protected Routine Press(string buttonName) => Run(PressInternal(buttonName));
    protected Routine Press(SceneObject o) => Run(PressInternal(o));

    /// <returns>Null if there is no component with that name.</returns>
    protected static T? FindUIElementOrNull<T>(string name) where T : Component => SceneObject.FindAll<T>().FirstOrDefault(it => it.SceneObject.Name == name);

    /// <exception cref="InvalidOperationException">Nothing of that kind has the name.</exception>
    protected static T FindUIElement<T>(string name) where T : Component => FindUIElementOrNull<T>(name) ?? throw new InvalidOperationException($"{typeof(T).Name} not found: {name}");

    protected IEnumerator InvokeMethod(MethodInfo method)
    {
        var result = method.Invoke(this, BindingFlags.DoNotWrapExceptions, null, null, null);
        if (result == null) yield break;
        var steps = (IEnumerator)result;
        while (steps.MoveNext()) yield return steps.Current;
        (steps as IDisposable)?.Dispose();
    }

    private IEnumerator Run<T>() where T : Attribute
    {
        foreach (var method in GetType().GetMethods())
            if (method.IsDefined(typeof(T))) yield return InvokeMethod(method);
    }

    private static IEnumerator WaitForInternal(Condition condition, StackTrace trace)
    {
        for (var elapsed = 0f; !condition.Satisfied();)
        {
            if (elapsed > WaitTimeout) throw new TimeoutException($"Operation timed out: {condition}\n{trace}");
            for (var i = 0; i < WaitIntervalFrames; i++)
            {
                yield return null;
                // The real time is counted, so that the wait also ends while the game's clock stands still.
                elapsed += Clock.RealDelta;
            }
        }
    }

    private IEnumerator PressInternal(string buttonName)
    {
        ObjectAppeared found = new(buttonName);
        yield return WaitFor(found);
        yield return Press(found.o!);
    }

    private IEnumerator PressInternal(SceneObject o)
    {
        yield return WaitFor(new ButtonAccessible(o));
        Log.Write(LogKind.Log, $"Button pressed: {o}");
        EventRouter.Send<IPointerClick>(o, it => it.OnPointerClick(new()));
        yield return null;
    }

    /// <summary>A condition for which a test can wait.</summary>
    public abstract class Condition
    {
        protected string? param, objectName;

        protected Condition() { }
        protected Condition(string param) => this.param = param;
        protected Condition(string objectName, string param) => (this.objectName, this.param) = (objectName, param);

        public override string ToString() => $"{NameOf(GetType())} '{param}'";
        public abstract bool Satisfied();

        /// <summary>Returns the name of a condition with the type of its object.</summary>
        private static string NameOf(Type type) =>
            type.IsGenericType ? $"{type.Name[..type.Name.IndexOf('`')]}<{string.Join(", ", type.GetGenericArguments().Select(NameOf))}>" : type.Name;
    }

    public sealed class LabelAppeared(string objectName, string param) : Condition(objectName, param)
    {
        public override bool Satisfied() => GetErrorMessage() == null;
        public override string ToString() => GetErrorMessage() ?? "";

        private string? GetErrorMessage()
        {
            if (FindAny(objectName!) is not { } found) return $"Label object {objectName} does not exist";
            if (!found.ActiveInHierarchy) return $"Label object {objectName} is inactive";
            if (found.Get<TextLabel>() is not { } label) return $"Label object {objectName} has no Text attached";
            return label.Text == param ? null : $"Label {objectName}\n text expected: {param},\n actual: {label.Text}";
        }

        /// <summary>Returns an object by its name or path, even if it is switched off.</summary>
        private static SceneObject? FindAny(string nameOrPath) => SceneObject.Find(nameOrPath)
            ?? SceneObject.FindAll<Transform>(inactive: true).FirstOrDefault(it => $"/{PathOf(it)}".EndsWith($"/{nameOrPath.TrimStart('/')}", StringComparison.Ordinal))?.SceneObject;

        private static string PathOf(Transform it) => it.Parent is { } parent ? $"{PathOf(parent)}/{it.SceneObject.Name}" : it.SceneObject.Name;
    }

    public sealed class SceneLoaded(string param) : Condition(param)
    {
        public override bool Satisfied() => Scenes.Active.Name == param;
    }

    public sealed class ObjectAppeared(string path) : Condition
    {
        public SceneObject? o;

        public override bool Satisfied() => (o = SceneObject.Find(path)) != null && o.ActiveInHierarchy;
        public override string ToString() => $"ObjectAppeared({path})";
    }

    public sealed class ObjectAppeared<T> : Condition where T : Component
    {
        public override bool Satisfied() => SceneObject.FindAll<T>() is [var first, ..] && first.SceneObject.ActiveInHierarchy;
    }

    public sealed class ObjectDisappeared<T> : Condition where T : Component
    {
        public override bool Satisfied() => SceneObject.FindAll<T>() is not [var first, ..] || !first.SceneObject.ActiveInHierarchy;
    }

    public sealed class BoolCondition(Func<bool>? getter) : Condition
    {
        public override bool Satisfied() => getter?.Invoke() == true;
        public override string ToString() => $"BoolCondition({getter?.Method.Name})";
    }

    public sealed class ButtonAccessible(SceneObject? button) : Condition
    {
        public override bool Satisfied() => GetErrorMessage() == null;
        public override string ToString() => GetErrorMessage() ?? $"Button {button!.Name} is accessible";

        private string? GetErrorMessage() =>
            button == null ? $"Button {button} not found" : button.Get<Button>() == null ? $"GameObject {button} does not have a Button component attached" : null;
    }
}
