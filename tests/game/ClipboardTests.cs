/*
 * Tests the clipboard against a second X11 client that either answers or keeps silent. Neighbour
 * opens its own connection and window, takes a selection with Take, and serves requests on its own
 * thread in Serve. The test reads and writes Devices.Clipboard at the end of a frame, collects
 * what it gets and compares the list once the window has closed. Both threads use the neighbour's
 * connection, so its calls after the start are made under one lock.
 */
using System.Runtime.InteropServices;
using System.Text;
using Engine;

namespace Kaln.Tests;

[Trait("Category", "Slow")]
public unsafe partial class ClipboardTests
{
    private const string X = "libX11.so.6";
    /// <summary>
    /// These are X11's event types SelectionRequest and SelectionNotify.
    /// </summary>
    private const int Asked = 30, Answered = 31;

    /// <summary>The union of all events is 24 words long.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct Request { public int Type; public nint Serial; public int Sent; public nint Display, Owner, From, Selection, Target, Place, Time; }

    /// <summary>
    /// The fields follow the order of Xlib's XSelectionEvent, which has no owner, unlike the
    /// request. XSendEvent takes a pointer to a whole event, hence the full size: 24 words of 8
    /// bytes are 192.
    /// </summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct Answer { public int Type; public nint Serial; public int Sent; public nint Display, To, Selection, Target, Place, Time; }

    /// <summary>Neither whoever pastes, nor whoever closes the game after he has copied something.</summary>
    [Fact]
    public void NobodyWaitsForAProgramThatHangs()
    {
        // The letters and the arrow outside ASCII take several bytes in UTF-8, so a wrong encoding
        // or a length counted in characters would show.
        const string foreign = "Größe: 5 → 6";
        List<string> read = [];
        using var screen = Screen.Prepare(new Size(300, 300));
        using var world = new World(new(300, 300));
        using Neighbour neighbour = new();
        world.FrameEnded += () =>
        {
            // Nobody has copied anything yet, so this read is expected to be empty.
            read.Add(Devices.Clipboard);
            neighbour.Take("CLIPBOARD", foreign);
            // On a busy machine a neighbour who does not hang may come too late as well.
            var text = "";
            for (var tries = 0; text == "" && tries < 20; tries++) text = Devices.Clipboard;
            read.Add(text);
            // From here the neighbour owns the clipboard but does not answer. The next read has to
            // come back empty instead of blocking the frame.
            neighbour.Take("CLIPBOARD", null);
            read.Add(Devices.Clipboard);
            Devices.Clipboard = "own";
            read.Add(Devices.Clipboard);
            // A silent owner of this selection must not hold up the closing. Nothing is read
            // afterwards: the check is that Window.Run returns at all.
            neighbour.Take("CLIPBOARD_MANAGER", null);
            world.Quit();
        };
        Window.Run(world, "clipboard");
        Assert.Equal(["", foreign, "", "own"], read);
    }

    /// <summary>Another program with a window of its own.</summary>
    private sealed class Neighbour : IDisposable
    {
        /// <summary>
        /// A null name makes Xlib take the display from the DISPLAY variable.
        /// </summary>
        private readonly nint _display = XOpenDisplay(0), _window;
        private readonly Thread _thread;
        /// <summary>
        /// Written by the test's thread and read by Serve. Take sets it outside the lock, so it has
        /// to be volatile.
        /// </summary>
        private volatile string? _text;
        private volatile bool _isClosed;

        public Neighbour()
        {
            _window = XCreateSimpleWindow(_display, XDefaultRootWindow(_display), 0, 0, 1, 1, 0, 0, 0);
            // Waits until the server has handled the window's creation, while this thread still
            // has the connection to itself.
            XSync(_display, 0);
            _thread = new(Serve);
            _thread.Start();
        }

        /// <param name="text">Without one it never answers.</param>
        public void Take(string selection, string? text)
        {
            // The text is set before the selection is taken, so that the first request to the new
            // owner already finds it.
            _text = text;
            lock (this)
            {
                XSetSelectionOwner(_display, XInternAtom(_display, selection, 0), _window, 0);
                // Sends the change and waits for the server, so a read right after Take meets the
                // new owner.
                XSync(_display, 0);
            }
        }

        private void Serve()
        {
            // The pause of a millisecond lies outside the lock, which gives Take its chance to
            // enter. A continue in the body leaves the lock as well.
            for (; !_isClosed; Thread.Sleep(1))
                lock (this)
                {
                    // XNextEvent blocks while there is no event, and would do so holding the lock,
                    // so the queue is looked at first.
                    if (XPending(_display) == 0) continue;
                    Request request;
                    XNextEvent(_display, &request);
                    // The event has been taken from the queue by now. With no text the request is
                    // simply dropped, and this is what makes the neighbour look hung.
                    if (request.Type != Asked || _text is not { } text) continue;
                    var bytes = Encoding.UTF8.GetBytes(text);
                    // The data must be in the asker's property before the answer is sent, since
                    // the answer tells him to fetch it. The items have 8 bits, so the count is the
                    // number of bytes.
                    fixed (byte* data = bytes) XChangeProperty(_display, request.From, request.Place, request.Target, 8, 0, data, bytes.Length);
                    Answer answer = new() { Type = Answered, Display = _display, To = request.From, Selection = request.Selection, Target = request.Target, Place = request.Place, Time = request.Time };
                    XSendEvent(_display, request.From, 0, 0, &answer);
                    XSync(_display, 0);
                }
        }

        public void Dispose()
        {
            _isClosed = true;
            // The thread must have ended before the connection closes, or Serve could still use
            // it.
            _thread.Join();
            XCloseDisplay(_display);
        }
    }

    [LibraryImport(X)] private static partial nint XOpenDisplay(nint name);
    [LibraryImport(X)] private static partial int XCloseDisplay(nint display);
    [LibraryImport(X)] private static partial nint XDefaultRootWindow(nint display);
    [LibraryImport(X)] private static partial nint XCreateSimpleWindow(nint display, nint parent, int x, int y, uint width, uint height, uint border, nuint edge, nuint ground);
    /// <summary>
    /// With onlyKnown at 0 the server makes the atom if it does not exist yet.
    /// </summary>
    [LibraryImport(X, StringMarshalling = StringMarshalling.Utf8)] private static partial nint XInternAtom(nint display, string name, int onlyKnown);
    [LibraryImport(X)] private static partial int XSetSelectionOwner(nint display, nint selection, nint window, nint time);
    [LibraryImport(X)] private static partial int XChangeProperty(nint display, nint window, nint property, nint kind, int bits, int mode, byte* data, int count);
    [LibraryImport(X)] private static partial int XPending(nint display);
    [LibraryImport(X)] private static partial int XNextEvent(nint display, Request* to);
    [LibraryImport(X)] private static partial int XSendEvent(nint display, nint window, int isPassedOn, nint kinds, Answer* e);
    [LibraryImport(X)] private static partial int XSync(nint display, int discard);
}
