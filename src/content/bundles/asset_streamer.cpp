/*
 * Keeps the objects near the current place of an ordered list loaded and deletes those farther
 * away. Each request loads, places and deletes its own object or scene, while the streamer sorts
 * the requests by Index and decides which of them lie in the window. Initialise must run first: it
 * clears all requests and loads those around StartingIndex, after which the Move methods shift the
 * window one step at a time. Loading takes time and can be overtaken by a deletion, so each load
 * carries an attempt number and gives its result back if the number has changed.
 */
#include "content/bundles/asset_streamer.h"

#include <algorithm>

#include "content/loader/data_loader.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"

using engine::Async;
using engine::Object;
using engine::Routine;

namespace game {

REGISTER(AssetStreamer)

// ---- A single request ----

AssetStreamingRequest::AssetStreamingRequest(StreamedAsset asset, AssetStreamer* owner)
    : StreamedAsset(std::move(asset)), OwningStreamer(owner) {}

void AssetStreamingRequest::Raise(const AssetStreamEvent& event, Object* object, bool was_there) {
    // The handler is copied before the call, because it may replace or clear the event that it is
    // called from.
    if (const AssetStreamEvent call = event) call({*this, object, was_there});
}

Async<void> AssetStreamingRequest::StreamAsync() {
    // Keeps the request alive through the waits below, even if the list drops it meanwhile. This
    // requires that a shared_ptr owns it, as AddStreamingRequest ensures.
    const std::shared_ptr<AssetStreamingRequest> self = shared_from_this();
    if (is_busy_ || !OwningStreamer) co_return;
    // What is already there is reported at once, with was_there set. An empty path is also
    // reported as completed, but without an object.
    if (InstantiatedObject || AssetPath.empty()) {
        Raise(RequestCompletedEvent, InstantiatedObject.Get(), bool(InstantiatedObject));
        co_return;
    }
    is_busy_ = true;
    // If attempt 4 is loading and a deletion raises the counter to 5, the load sees the difference
    // when it ends and discards its result.
    const int attempt = ++attempt_;
    Raise(RequestStartedEvent);
    co_await (IsScene ? StreamScene(attempt) : StreamTemplate(attempt));
    // After a deletion, the flag may already belong to a newer load, which must not be marked as
    // finished.
    if (attempt == attempt_) is_busy_ = false;
}

Async<void> AssetStreamingRequest::StreamTemplate(int attempt) {
    // A copy, since AssetPath may be replaced during the load, and the asset has to be returned
    // under the path it was loaded with.
    const std::string path = AssetPath;
    const auto original = co_await DataLoader::LoadAsync<Object>(path, BundleName, AssetBundleLoadType::Cached);
    // A failed load raises no completed event. The request just stops being busy and can be tried
    // again.
    if (!original) co_return;
    if (attempt != attempt_ || !OwningStreamer) {
        // The deletion that overtook this load found nothing to return yet, so the reference is
        // given back here.
        if (AllowAssetRefHandling) DataLoader::ReturnAsset(path, true, true, false);
        co_return;
    }
    Arrive(engine::Copy(original, Parent.Get()));
}

Async<void> AssetStreamingRequest::StreamScene(int attempt) {
    engine::Scene* scene = nullptr;
    try {
        scene = co_await DataLoader::LoadSceneAsync(AssetPath, BundleName, AssetBundleLoadType::Cached);
    } catch (const std::exception& error) {
        engine::LogError("The scene '" + AssetPath + "' can't be shown: " + error.what());
        co_return;
    }
    if (attempt != attempt_ || !OwningStreamer) {
        // Read before unloading, as the scene can't be asked afterwards.
        const std::string name = scene->Name();
        co_await engine::Scene::Unload(scene);
        DataLoader::ReturnAsset(name, true, true, false);
        co_return;
    }
    // Stored before the completed event, so that a handler that deletes the object at once also
    // unloads its scene.
    scene_ = scene;
    Arrive(scene->Roots().empty() ? nullptr : scene->Roots().front());
}

void AssetStreamingRequest::Arrive(Object* object) {
    if (object) {
        // The offsets of the request are added to the object's own position and rotation rather
        // than replacing them.
        object->SetLocalPosition(object->LocalPosition() + LocalPosition);
        object->SetLocalRotation(object->LocalRotation() * LocalRotation);
    }
    InstantiatedObject = object;
    IsAssetStreamed = true;
    Raise(RequestCompletedEvent, object);
}

Async<void> AssetStreamingRequest::DeleteObjectAsync() {
    const std::shared_ptr<AssetStreamingRequest> self = shared_from_this();
    // Makes a running load outdated. Because the busy flag is cleared as well, a new load may
    // start without waiting for the old one to end.
    ++attempt_;
    is_busy_ = false;
    // Raised while the object still exists, so that handlers can let go of it.
    Raise(StreamedObjectDeletedEvent);
    // The members are emptied before the first wait. A second deletion in the meantime then finds
    // nothing, and neither the object nor the asset is released twice.
    const engine::Ref<engine::Scene> scene = std::exchange(scene_, nullptr);
    const engine::Ref<Object> object = std::exchange(InstantiatedObject, nullptr);
    const bool was_there = std::exchange(IsAssetStreamed, false);
    if (scene) {
        const std::string name = scene->Name();
        // A scene takes time to unload. The request is busy until then, so StreamAsync doesn't
        // load it again in between.
        is_busy_ = true;
        const int attempt = attempt_;
        co_await engine::Scene::Unload(scene.Get());
        if (attempt == attempt_) is_busy_ = false;
        DataLoader::ReturnAsset(name, true, true, false);
    } else if (was_there) {
        if (object) object->Destroy();
        // The asset is returned even if something else has already destroyed the object.
        if (AllowAssetRefHandling) DataLoader::ReturnAsset(AssetPath, true, true, false);
    }
    if (OwningStreamer) OwningStreamer->FreeAssetsSoon();
}

void AssetStreamingRequest::DeleteRequest() {
    const std::shared_ptr<AssetStreamingRequest> self = shared_from_this();
    if (OwningStreamer) OwningStreamer->RemoveAssetStreamingRequest(this);
    // Nobody is told about starts and completions any more, but the deletion of the object is
    // still reported by the call below.
    RequestStartedEvent = RequestCompletedEvent = nullptr;
    DeleteObjectAsync();
    Raise(std::exchange(RequestDeletedEvent, nullptr));
}

Async<void> AssetStreamingRequest::ReplaceAssetAsync(std::string newAssetPath, bool streamNewAsset) {
    const std::shared_ptr<AssetStreamingRequest> self = shared_from_this();
    const bool streams = streamNewAsset && StreamingRequestInUse();
    // The old object must go before the path changes, because its asset is returned under
    // AssetPath. A request that isn't in use only gets the new path and loads nothing.
    if (streams) co_await DeleteObjectAsync();
    AssetPath = std::move(newAssetPath);
    if (streams) co_await StreamAsync();
}

void AssetStreamingRequest::ChangeIndex(int newIndex) {
    Index = newIndex;
    if (OwningStreamer) OwningStreamer->SortStreamingAssetList();
}

// ---- The list of requests ----

AssetStreamer::Request AssetStreamer::AddStreamingRequest(StreamedAsset asset) {
    const auto request = std::make_shared<AssetStreamingRequest>(std::move(asset), this);
    // Adding a request doesn't load it. That happens in Initialise, or when the window reaches its
    // place.
    requests_.push_back(request);
    SortStreamingAssetList();
    return request;
}

void AssetStreamer::RemoveAssetStreamingRequest(const AssetStreamingRequest* request) {
    std::erase_if(requests_, [request](const Request& other) { return other.get() == request; });
    SortStreamingAssetList();
}

void AssetStreamer::SortStreamingAssetList() {
    // Being stable, the sort leaves requests with the same Index in the order in which they were
    // added.
    std::ranges::stable_sort(requests_, {}, [](const Request& request) { return request->Index; });
    CalculateBoundingIndices(false);
}

int AssetStreamer::Wrapped(int index) const {
    // The remainder of a negative number is negative in C++, hence the second step: -1 in a list
    // of 5 gives (-1 + 5) % 5 = 4. An empty list gives 0 instead of dividing by zero.
    return Count() == 0 ? 0 : (index % Count() + Count()) % Count();
}

void AssetStreamer::CalculateBoundingIndices(bool looped) {
    // In a list of 10 with CurrentIndex 1 and WindowSize 2, the window runs from 0 to 3, or in a
    // ring from 9 over 0 to 3. LowIndex may therefore be greater than HighIndex in a ring.
    LowIndex = looped ? Wrapped(CurrentIndex - WindowSize) : std::max(0, CurrentIndex - WindowSize);
    HighIndex = looped ? Wrapped(CurrentIndex + WindowSize) : std::min(CurrentIndex + WindowSize, Count() - 1);
}

void AssetStreamer::StartAt(int index) {
    // A place outside the list or a request in use is passed over, so the Move methods needn't
    // check for either.
    if (index >= 0 && index < Count() && !requests_[size_t(index)]->StreamingRequestInUse())
        requests_[size_t(index)]->StreamAsync();
}
void AssetStreamer::DeleteAt(int index) {
    if (index >= 0 && index < Count()) requests_[size_t(index)]->DeleteObjectAsync();
}

// ---- The window ----

std::vector<int> AssetStreamer::PlacesAround(bool looped) const {
    // The starting place comes first so that it is requested before its neighbours. Around 5 with
    // WindowSize 2, a ring gives 5, 4, 6, 3, 7 and a plain list 5, 4, 3, 6, 7. A small ring may
    // name a place twice, which StreamAsync tolerates. A plain list relies on LowIndex and
    // HighIndex being up to date.
    std::vector<int> places = {StartingIndex};
    if (looped) {
        for (int distance = 1; distance <= std::max(1, WindowSize); ++distance)
            for (const int place : {StartingIndex - distance, StartingIndex + distance})
                places.push_back(Wrapped(place));
    } else {
        for (int place = StartingIndex - 1; place >= LowIndex; --place) places.push_back(place);
        for (int place = StartingIndex + 1; place <= HighIndex; ++place) places.push_back(place);
    }
    return places;
}

Routine AssetStreamer::Initialise(bool forLooping) {
    if (CleanUpInProgress) co_return;
    IsInitialised = false;
    CurrentIndex = StartingIndex;
    CalculateBoundingIndices(forLooping);
    if (requests_.empty()) co_return;

    Initialising = true;
    const auto is_idle = [this] {
        return std::ranges::none_of(requests_, [](const Request& request) { return request->StreamingRequestInUse(); });
    };
    const std::vector<Request> all = requests_;  // their callbacks may change the list
    for (const Request& request : all) request->DeleteObjectAsync();
    // Scenes are unloaded over several frames, and a request that is still busy would ignore the
    // loads below.
    co_await engine::Until(is_idle);
    // CleanUpStreamer resets Initialising itself, so it can be left as it is.
    if (CleanUpInProgress) co_return;

    std::vector<Async<void>> loads;
    for (const int place : PlacesAround(forLooping))
        if (place >= 0 && place < Count()) loads.push_back(requests_[size_t(place)]->StreamAsync());
    co_await engine::All(loads);
    Initialising = false;
    IsInitialised = true;
}

// Each step starts loading the object that enters the window, and deletes the one that leaves it. Beyond the ends of
// the list only CurrentIndex changes.
void AssetStreamer::MoveUpOrderedList() {
    // With WindowSize 2, a step from 5 to 6 starts loading 8 and deletes 3. From 0 to 1 it loads 3
    // but deletes nothing, because 0 is still in the window.
    if (++CurrentIndex >= Count()) return;
    if (HighIndex < CurrentIndex + WindowSize && HighIndex + 1 < Count()) StartAt(++HighIndex);
    if (CurrentIndex - LowIndex > WindowSize) DeleteAt(LowIndex++);
}
void AssetStreamer::MoveDownOrderedList() {
    if (--CurrentIndex < 0) return;
    if (CurrentIndex - WindowSize < LowIndex && LowIndex > 0) StartAt(--LowIndex);
    if (HighIndex - CurrentIndex > WindowSize) DeleteAt(HighIndex--);
}

// A ring that fits into the window stays loaded as a whole.
bool AssetStreamer::IsAllInWindow() const {
    // With WindowSize 2 this holds for up to 5 entries. In so small a ring, the entry that leaves
    // on one side could be the one that enters on the other.
    return Count() <= 2 * WindowSize + 1;
}
void AssetStreamer::MoveUpOrderedListLooped() {
    CurrentIndex = Wrapped(CurrentIndex + 1);
    if (IsAllInWindow()) return CalculateBoundingIndices(true);
    HighIndex = Wrapped(HighIndex + 1);
    StartAt(HighIndex);
    // The distance is measured around the ring. In a ring of 10 with WindowSize 2, a step from 9
    // to 0 finds LowIndex at 7, and Wrapped(0 - 7) = 3 is too far, so 7 is deleted and the window
    // begins at 8.
    if (Wrapped(CurrentIndex - LowIndex) <= WindowSize) return;
    DeleteAt(LowIndex);
    LowIndex = Wrapped(LowIndex + 1);
}
void AssetStreamer::MoveDownOrderedListLooped() {
    CurrentIndex = Wrapped(CurrentIndex - 1);
    if (IsAllInWindow()) return CalculateBoundingIndices(true);
    LowIndex = Wrapped(LowIndex - 1);
    StartAt(LowIndex);
    if (Wrapped(HighIndex - CurrentIndex) <= WindowSize) return;
    DeleteAt(HighIndex);
    HighIndex = Wrapped(HighIndex - 1);
}

// ---- Cleanup ----

Routine AssetStreamer::CleanUpStreamer() {
    IsInitialised = false;
    CleanUpInProgress = true;
    // The list is emptied first, so that callbacks of the deletions find no requests in it.
    for (const Request& request : std::exchange(requests_, {})) request->DeleteObjectAsync();
    co_await engine::NextFrame();  // lets an Initialise() that still waits for deletions see the flag, and stop
    Initialising = CleanUpInProgress = false;
}

void AssetStreamer::OnDestroy() {
    for (const Request& request : std::exchange(requests_, {})) request->DeleteObjectAsync();
}

// Objects that are deleted together cost only one search for unused assets.
void AssetStreamer::Update() {
    // Only one search runs at a time. A request made during it stays pending and leads to another
    // one afterwards.
    if (ResourceCleanupPending && !ResourceCleanupTask) ResourceCleanupTask = Start(FreeAssets());
}
Routine AssetStreamer::FreeAssets() {
    // Cleared before the search, so that a deletion while it runs isn't forgotten.
    ResourceCleanupPending = false;
    co_await engine::Scene::FreeUnusedAssets();
    co_await engine::NextFrame();
}

}  // namespace game
